namespace Engine.Scene;

/// <summary>Excludes a member from content files and from cloning.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotStoredAttribute : Attribute;
