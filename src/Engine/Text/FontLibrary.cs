using Engine.Application;
using SkiaSharp;

namespace Engine.Text;

/// <summary>The default font, the fallback fonts and the glyph atlas that all texts share.</summary>
internal sealed class FontLibrary
{
    // Static, so that installed fonts stay open across application restarts.
    private static readonly Dictionary<string, FontFace> installed = [];

    private readonly Dictionary<int, FontFace> fallbacks = [];

    public FontLibrary() => Layout = new TextLayout(this);

    /// <summary>Whether the system has any font installed.</summary>
    public static bool IsAnyInstalled => SKFontManager.Default.FontFamilyCount > 0;

    public GlyphAtlas Atlas { get; } = new();

    /// <summary>Shared by all texts; its results are only valid until the next layout.</summary>
    public TextLayout Layout { get; }

    [field: MaybeNull]
    public Font Default => field is null || field == null ? field = new Font(FindDefault()) { Name = "Default" } : field;

    /// <summary>The font to draw a character with: the requested one, else the default, else any installed font that has the glyph.</summary>
    public FontFace For(int codePoint, FontFace requested)
    {
        if (requested.Has(codePoint))
            return requested;
        if (fallbacks.TryGetValue(codePoint, out FontFace? known))
            return known;
        FontFace fallback = Default.Face;
        if (!fallback.Has(codePoint) && SKFontManager.Default.MatchCharacter(codePoint) is { } other)
            fallback = Open(other);
        return fallbacks[codePoint] = fallback;
    }

    private static FontFace FindDefault()
    {
        SKTypeface? typeface = SKFontManager.Default.MatchCharacter(null, SKFontStyle.Normal, ["zh-Hans"], '中');
        if (typeface == null)
        {
            Log.Warning("No installed font has Chinese glyphs: install one, such as the package fonts-wqy-microhei.");
            typeface = SKFontManager.Default.MatchCharacter('A') ?? SKTypeface.Default;
        }

        return Open(typeface);
    }

    private static FontFace Open(SKTypeface typeface)
    {
        string name = $"{typeface.FamilyName} {typeface.FontWeight} {typeface.FontSlant}";
        if (!installed.TryGetValue(name, out FontFace? face))
            installed[name] = face = new FontFace(typeface);
        return face;
    }
}
