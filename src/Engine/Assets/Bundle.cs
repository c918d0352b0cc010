using Engine.Application;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>A file of assets: 16 zero bytes, then a zip archive.</summary>
public sealed class Bundle : EngineObject
{
    private Bundle() { }

    /// <summary>The paths of all assets in it.</summary>
    public IReadOnlyList<string> Paths { get; } = [];

    /// <summary>Opens a bundle file; null when there is none or it is broken.</summary>
    public static Bundle? Open(string path, long offset = 0) => null;

    /// <summary>The same without holding up the frame; null when there is no file.</summary>
    public static Loading<Bundle>? OpenAsync(string path, long offset = 0) => null;

    /// <summary>Opens a bundle that is in memory.</summary>
    public static Bundle? Open(byte[] file) => null;

    /// <summary>An asset by path, or by its file name alone; null when missing or of another type.</summary>
    public T? Load<T>(string path) where T : EngineObject => null;

    /// <summary>The same without holding up the frame.</summary>
    public Loading<EngineObject> LoadAsync(string path, Type? type = null) => new();

    /// <summary>All assets, without holding up the frame.</summary>
    public Loading<EngineObject[]> LoadAllAsync() => new();

    /// <summary>Closes the file; all that was loaded from it goes too, unless it is to stay.</summary>
    public void Unload(bool withAssets = true) { }

    /// <summary>Writes a bundle file. Equal entries make equal files.</summary>
    public static void Write(string path, IEnumerable<(string Path, byte[] Content)> entries) { }
}
