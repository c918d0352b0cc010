namespace Engine.Scene;

/// <summary>Neither content files nor clones carry this member.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class NotStoredAttribute : Attribute;
