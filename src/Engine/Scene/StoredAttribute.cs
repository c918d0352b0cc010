namespace Engine.Scene;

/// <summary>On a field or auto-property: content files hold it and clones copy it. On a class or struct: it may be part of such a member.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class StoredAttribute : Attribute;
