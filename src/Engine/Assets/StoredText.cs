using System.Text;
using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Templates and data objects as the text that content files hold.</summary>
public static class StoredText
{
    /// <summary>The text of an object with all below it, or of a data object.</summary>
    public static string Write(EngineObject value)
    {
        if (value is not (SceneObject or DataObject) || value == null)
            throw new ArgumentException("Only scene objects and data objects have a stored text.", nameof(value));
        return new StoredWriter(Module<AssetStore>.Current).Write(value);
    }

    /// <summary>What a text says: a template or a data object. Null when it is broken or says something else.</summary>
    public static T? Read<T>(string text) where T : EngineObject
    {
        ArgumentNullException.ThrowIfNull(text);
        string ending = typeof(DataObject).IsAssignableFrom(typeof(T)) ? ".data" : ".template";
        var file = new AssetFile(Module<AssetStore>.Current, ending, Encoding.UTF8.GetBytes(text));
        file.Make();
        return file.Result.Asset as T;
    }
}
