namespace Plugins.ORVKChatSDKV2;

/// <summary>The text that a member of an enumeration stands for.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class ValueAttribute(string value) : Attribute
{
    public string Value { get; } = value;
}
