namespace Plugins.ORVKStageMailSDK;

/// <summary>Attaches a text to an enumeration member, for <see cref="StringEnum"/>.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ValueAttribute(string value) : Attribute
{
    public string value { get; } = value;
}
