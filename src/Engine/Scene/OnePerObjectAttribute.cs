namespace Engine.Scene;

/// <summary>An object takes only one component of this kind, derived ones included.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class OnePerObjectAttribute : Attribute;
