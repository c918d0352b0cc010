using System.Text;
using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>Converts scene objects and data objects to and from the JSON of content files.</summary>
public static class StoredText
{
    /// <summary>Serializes a scene object with its descendants, or a data object. Anything else throws <see cref="ArgumentException"/>.</summary>
    public static string Write(EngineObject value)
    {
        if (value is not (SceneObject or DataObject) || value == null)
            throw new ArgumentException("Only scene objects and data objects can be serialized.", nameof(value));
        return new StoredWriter(Module<AssetStore>.Current).Write(value);
    }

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
