using System.Text;
using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Makes templates and data objects from the JSON of content files.</summary>
public static class StoredText
{
    /// <summary>Deserializes a template or data object, which the caller owns. Returns null if the JSON is invalid or of another type.</summary>
    public static T? Read<T>(string text) where T : EngineObject
    {
        ArgumentNullException.ThrowIfNull(text);
        string extension = typeof(DataObject).IsAssignableFrom(typeof(T)) ? ".data" : ".template";
        var file = new AssetFile(Module<AssetStore>.Current, extension, Encoding.UTF8.GetBytes(text));
        file.Make();
        return file.Result.Asset as T;
    }
}
