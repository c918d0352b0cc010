using Engine.Application;

namespace JsonLibrary;

/// <summary>Deserialization options.</summary>
public sealed class JsonSettings
{
    public JsonStyle Style { get; set; } = JsonStyle.Members;
}
