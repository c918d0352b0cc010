using Engine.Application;

namespace JsonLibrary;

/// <summary>How a text is read.</summary>
public sealed class JsonSettings
{
    public JsonStyle Style { get; set; } = JsonStyle.Members;
}
