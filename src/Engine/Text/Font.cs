using Engine.Application;
using Engine.Scene;

namespace Engine.Text;

/// <summary>A typeface from a font file or from the system. Glyphs that it lacks come from fallback fonts.</summary>
public sealed class Font : EngineObject
{
    internal Font(FontFace face) => Face = face;

    /// <summary>The font that ships with the client. It has Latin, Greek, Cyrillic and Hebrew letters.</summary>
    public static Font Default => Module<FontLibrary>.Current.Default;

    internal FontFace Face { get; }

    internal override EngineObject CopyAsset() => new Font(Face) { Name = Name + "(Clone)" };

    /// <summary>Rasterizes the text's glyphs into the glyph atlas ahead of their first use.</summary>
    public void Prepare(string text, int size, TextStyle style = 0)
    {
        ArgumentNullException.ThrowIfNull(text);
        ThrowIfDestroyed();
        FontLibrary fonts = Module<FontLibrary>.Current;
        fonts.Layout.Break(text, new TextSettings { Font = this, Size = size, Style = style }, float.PositiveInfinity);
        foreach (ShapedGlyph glyph in fonts.Layout.Glyphs)
            fonts.Atlas.Find(glyph.Face, glyph.Glyph, size, style);
        fonts.Atlas.RaiseIfReset();
    }

    /// <summary>The horizontal advance of a character at the given font size.</summary>
    public float Advance(char c, int size, TextStyle style = 0)
    {
        ThrowIfDestroyed();
        return Module<FontLibrary>.Current.For(c, Face).Advance(c) * size + TextLayout.BoldWidth(style, size);
    }
}
