using Engine.Application;

namespace JsonLibrary;

/// <summary>Exposes the engine's JSON serializer to code that loads its JSON library by file name at run time.</summary>
public static class JsonConverter
{
    public static string Serialize(object? value) => Json.Write(value, JsonStyle.Members);

    public static T? Deserialize<T>(string? text, JsonSettings? settings) => Json.Read<T>(text ?? "", settings?.Style ?? JsonStyle.Members);
}
