using Engine.Animation;
using Engine.Assets;
using Engine.Audio;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Text;

namespace Engine.Hosting;

/// <summary>Lets tools ask about the engine's asset formats without a running engine.</summary>
public static class AssetFormats
{
    internal static AssetKinds All { get; } = Register();

    /// <summary>Whether files with this extension, such as ".template", are JSON documents, in which "@path" refers to another asset.</summary>
    public static bool IsDocument(string extension) => All.Of(extension).IsDocument;

    /// <summary>Whether files with this extension load as a plain <see cref="TextAsset"/>, because the engine has no format of that name.</summary>
    public static bool IsText(string extension) => All.Of(extension) == AssetKinds.Text;

    private static AssetKinds Register()
    {
        var kinds = new AssetKinds();
        StoredKinds.Register(kinds);
        GraphicsAssets.Register(kinds);
        TextKinds.Register(kinds);
        AnimationAssets.Register(kinds);
        AudioAssets.Register(kinds);
        kinds.AddDocument(".pipeline", Pipeline.Make);
        return kinds;
    }
}
