using Engine.Application;
using SkiaSharp;

namespace Engine.Text;

/// <summary>The fonts that a world uses, and the atlas of the letters drawn with them.</summary>
internal sealed class FontLibrary
{
    // Installed fonts stay open when worlds come and go.
    private static readonly Dictionary<string, FontFace> installed = [];

    private readonly Dictionary<int, FontFace> substitutes = [];

    public FontLibrary() => Layout = new TextLayout(this);

    /// <summary>Whether there is anything to write with.</summary>
    public static bool IsAnyInstalled => SKFontManager.Default.FontFamilyCount > 0;

    public GlyphAtlas Atlas { get; } = new();

    /// <summary>Shared: a text is laid out within one call.</summary>
    public TextLayout Layout { get; }

    [field: MaybeNull]
    public Font Default => field is null || field == null ? field = new Font(FindDefault()) { Name = "Default" } : field;

    /// <summary>The font that draws a letter: the wanted one, else the default, else any that has it.</summary>
    public FontFace For(int codePoint, FontFace wanted)
    {
        if (wanted.Has(codePoint))
            return wanted;
        if (substitutes.TryGetValue(codePoint, out FontFace? known))
            return known;
        FontFace substitute = Default.Face;
        if (!substitute.Has(codePoint) && SKFontManager.Default.MatchCharacter(codePoint) is { } other)
            substitute = Open(other);
        return substitutes[codePoint] = substitute;
    }

    private static FontFace FindDefault()
    {
        SKTypeface? typeface = SKFontManager.Default.MatchCharacter(null, SKFontStyle.Normal, ["zh-Hans"], '中');
        if (typeface == null)
        {
            Log.Warning("No installed font has Chinese letters: install one, such as the package fonts-wqy-microhei.");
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
