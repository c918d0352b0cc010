namespace Plugins.ORVKChatSDKV2;

/// <summary>Attaches a string value to an enum member.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ValueAttribute(string value) : Attribute
{
    public string Value { get; } = value;
}
