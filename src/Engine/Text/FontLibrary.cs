using Engine.Application;
using SkiaSharp;

namespace Engine.Text;

/// <summary>The default font, the fallback fonts and the glyph atlas that all texts share.</summary>
/// <param name="folder">The folder with the font that ships with the client.</param>
internal sealed class FontLibrary(string folder)
{
    private const string ShippedFont = "OpenSans-Regular.ttf", Advice = "Install one, such as the package fonts-wqy-microhei.";

    // Static, so that fonts stay open across application restarts.
    private static readonly Dictionary<string, FontFace> opened = [];

    private readonly Dictionary<int, FontFace> fallbacks = [];
    private FontFace? emoji;
    private bool hasSoughtEmoji;

    public GlyphAtlas Atlas { get; } = new();

    /// <summary>Shared by all texts; its results are only valid until the next layout.</summary>
    [field: MaybeNull]
    public TextLayout Layout => field ??= new TextLayout(this);

    [field: MaybeNull]
    public Font Default => field is null || field == null ? field = new Font(FindDefault()) { Name = "Default" } : field;

    /// <summary>The font for Chinese text where the requested one has no Chinese glyphs.</summary>
    [field: MaybeNull]
    public FontFace Chinese => field ??= FindChinese();

    /// <summary>The font to draw a character with: the requested one, else the default, else any installed font that has the glyph.</summary>
    public FontFace For(int codePoint, FontFace requested)
    {
        if (requested.Has(codePoint))
            return requested;
        if (fallbacks.TryGetValue(codePoint, out FontFace? known))
            return known;
        FontFace fallback = Default.Face;
        if (!fallback.Has(codePoint) && !(fallback = Chinese).Has(codePoint))
            fallback = Open(SKFontManager.Default.MatchCharacter(codePoint)) ?? fallback;
        return fallbacks[codePoint] = fallback;
    }

    /// <summary>The font for an emoji. A text's own font keeps those that it has, unless the text asks for colours that only another font has.</summary>
    public FontFace ForEmoji(int codePoint, bool isColorAsked, FontFace requested)
    {
        if (requested.Has(codePoint) && (requested.HasColors || !isColorAsked))
            return requested;
        if (!hasSoughtEmoji)
            emoji = Open(SKFontManager.Default.MatchCharacter(null, SKFontStyle.Normal, ["und-Zsye"], 0x1F600));
        hasSoughtEmoji = true;
        return emoji is { HasColors: true } && emoji.Has(codePoint) ? emoji : For(codePoint, requested);
    }

    private FontFace FindDefault()
    {
        string path = Path.Combine(folder, ShippedFont);
        if (opened.TryGetValue(path, out FontFace? known))
            return known;
        FontFace? face = null;
        try
        {
            face = FontFace.Read(File.ReadAllBytes(path));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            face = Open(SKFontManager.Default.MatchCharacter('A'));
            Log.Error($"The font {path} can't be read: {e.Message} "
                + (face == null ? "No installed font can replace it, so texts stay invisible. " + Advice : "An installed one replaces it."));
        }

        return opened[path] = face ?? FontFace.Empty;
    }

    private FontFace FindChinese()
    {
        FontFace? face = Open(SKFontManager.Default.MatchCharacter(null, SKFontStyle.Normal, ["zh-Hans"], '中'));
        if (face == null)
            Log.Warning("No installed font has Chinese glyphs. " + Advice);
        return face ?? Default.Face;
    }

    /// <summary>Opens an installed font; null if there is none or it can't be read.</summary>
    private static FontFace? Open(SKTypeface? typeface)
    {
        if (typeface == null)
            return null;
        string name = $"{typeface.FamilyName} {typeface.FontWeight} {typeface.FontSlant}";
        if (!opened.TryGetValue(name, out FontFace? face))
            opened[name] = face = new FontFace(typeface);
        return face;
    }
}
