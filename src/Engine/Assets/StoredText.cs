using Engine.Scene;

namespace Engine.Assets;

/// <summary>Templates and data objects as the text that content files hold.</summary>
public static class StoredText
{
    /// <summary>The text of a template, an object with all below it, or a data object.</summary>
    public static string Write(EngineObject value) => "";

    /// <summary>What a text says: a template or a data object.</summary>
    public static T? Read<T>(string text) where T : EngineObject => null;
}
