namespace Plugins.OrvkUtilSDK;

/// <summary>Gives a field of a query object another name in the query.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class JsonPropertyAttribute(string propertyName) : Attribute
{
    public string PropertyName { get; } = propertyName;
}
