namespace Plugins.OrvkUtilSDK;

/// <summary>Overrides a field's parameter name when <see cref="HttpHelper"/> builds a query string from an object.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class JsonPropertyAttribute(string propertyName) : Attribute
{
    public string PropertyName { get; } = propertyName;
}
