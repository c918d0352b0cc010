namespace Engine.Scene;

/// <summary>Allows at most one component of this class, subclasses included, on each scene object.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class OnePerObjectAttribute : Attribute;
