using Engine.Text;

namespace Engine.Tests.Text;

/// <summary>Small fonts in Text/Fonts, since a bare machine has none with emojis or Arabic letters.</summary>
internal static class TestFonts
{
    /// <summary>A few emojis as coloured bitmaps, with their joined forms.</summary>
    public const string Bitmap = "bitmap.ttf";

    /// <summary>Coloured outlines for a face, and for a woman and a girl that join.</summary>
    public const string Vector = "vector.ttf";

    /// <summary>The letters beh, lam and alef, and the vowel sign fatha.</summary>
    public const string Arabic = "arabic.ttf";

    public static Font Load(string name)
    {
        using Stream file = typeof(TestFonts).Assembly.GetManifestResourceStream(name)!;
        byte[] bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        return new Font(FontFace.Read(bytes));
    }
}
