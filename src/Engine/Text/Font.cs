using Engine.Application;
using Engine.Scene;

namespace Engine.Text;

/// <summary>Letters of one design, from a file or the system. Missing ones come from other fonts.</summary>
public sealed class Font : EngineObject
{
    internal Font(FontFace face) => Face = face;

    /// <summary>An installed font with Chinese letters.</summary>
    public static Font Default => Module<FontLibrary>.Current.Default;

    internal FontFace Face { get; }

    internal override EngineObject CopyAsset() => new Font(Face) { Name = Name + "(Clone)" };

    /// <summary>Draws letters before they are needed.</summary>
    public void Prepare(string text, int size, TextStyle style = 0)
    {
        ArgumentNullException.ThrowIfNull(text);
        ThrowIfDestroyed();
        FontLibrary fonts = Module<FontLibrary>.Current;
        fonts.Layout.Break(text, new TextSettings { Font = this, Size = size, Style = style }, float.PositiveInfinity);
        foreach (ShapedGlyph glyph in fonts.Layout.Glyphs)
            fonts.Atlas.Find(glyph.Face, glyph.Glyph, size, style);
        fonts.Atlas.TellRenewal();
    }

    /// <summary>How far a letter moves the cursor on.</summary>
    public float Advance(char c, int size, TextStyle style = 0)
    {
        ThrowIfDestroyed();
        return Module<FontLibrary>.Current.For(c, Face).Advance(c) * size + TextLayout.BoldWidth(style, size);
    }
}
