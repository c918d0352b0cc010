namespace Engine.Scene;

/// <summary>Includes a field or auto-property in content files and in cloning. On a class or struct, allows it as the type of such a member.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class StoredAttribute : Attribute;
