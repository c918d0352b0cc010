/*
 * Maps three font file endings to a loader that parses the bytes into a FontFace and wraps it in a
 * Font.
 */
using Engine.Assets;

namespace Engine.Text;

/// <summary>Registers the asset loader for font files.</summary>
internal static class TextKinds
{
    public static void Register(AssetKinds kinds)
    {
        foreach (string ending in (ReadOnlySpan<string>)[".ttf", ".otf", ".ttc"])
            kinds.Add(ending, static file => FontFace.Read(file.Bytes), static (_, face) => new Font(face));
    }
}
