using Engine.Application;
using Engine.Hosting;
using Engine.Text;
using Engine.Ui;

namespace Engine.Tests.Text;

public sealed class BidiTests
{
    private static readonly TextSettings plain = new() { Size = 20, Markup = true, Color = Color.White };

    private static TextGenerator Laid(string text, TextSettings settings, float width = 500)
    {
        var generator = new TextGenerator();
        generator.Generate(text, settings, new(width, 500));
        return generator;
    }

    /// <summary>The characters of each line as they appear from left to right, without markup.</summary>
    private static string Seen(string text, TextGenerator generator) => string.Join('|', generator.Characters
        .Select((place, i) => (place, Letter: text[i]))
        .Where(item => item.place.Width > 0)
        .GroupBy(item => item.place.Line)
        .Select(line => string.Concat(line.OrderBy(item => item.place.Cursor.X).Select(item => item.Letter))));

    [Theory]
    [InlineData("אבג", "גבא")]
    [InlineData("abc אבג def", "abc גבא def")]
    [InlineData("אב abc גד", "דג abc בא")]
    [InlineData("אב 123, 45% גד", "דג 45% ,123 בא")]
    [InlineData("אב (גד) ab", "ab )דג( בא")]
    [InlineData("אב\nab\nגד", "בא|ab|דג")]
    [InlineData("א<color=red>בג</color>ד", "דגבא")]
    [InlineData("אב<b>ab</b>גד", "דגabבא")]
    [InlineData("\u200Fab, cd", "ab, cd")]
    [InlineData("\u05D0\u05B8\u05D1", "\u05D1\u05D0")]
    [InlineData("ab\tאב", "ab\tבא")]
    public void Runs_of_both_directions_are_in_visual_order(string text, string seen)
    {
        using var host = new HeadlessHost();
        Assert.Equal(seen, Seen(text, Laid(text, plain)));
    }

    [Fact]
    public void Lines_break_in_reading_order_and_trailing_blanks_hang_out_on_the_left()
    {
        using var host = new HeadlessHost();
        const string text = "אבג דהו abc def";
        float width = new TextGenerator().PreferredWidth("אבג דהו abc", plain) + 0.1f;
        TextGenerator generator = Laid(text, plain, width);
        Assert.Equal(" abc והד גבא|def", Seen(text, generator));
        Assert.Equal(0, generator.Characters[8].Cursor.X, 0.01f);
        CharacterPlace first = generator.Characters[0];
        Assert.Equal(width - 0.1f, first.Cursor.X + first.Width, 0.01f);
    }

    [Fact]
    public void Arabic_letters_join_also_across_markup()
    {
        using var host = new HeadlessHost();
        Font font = TestFonts.Load(TestFonts.Arabic);
        ushort alone = Assert.Single(GlyphsOf("ب"));
        ushort[] joined = GlyphsOf("ببب");
        Assert.Equal(4, joined.Append(alone).Distinct().Count());
        // Each run's glyphs are in visual order, but the runs themselves in reading order.
        Assert.Equal(joined.Reverse(), GlyphsOf("ب<color=#ff0000>ب</color>ب"));
        // Lam and alef become one glyph.
        Assert.Single(GlyphsOf("لا"));

        ushort[] GlyphsOf(string text)
        {
            TextLayout layout = Module<FontLibrary>.Current.Layout;
            layout.Break(text, plain with { Font = font }, float.PositiveInfinity);
            return [.. layout.Glyphs.ToArray().Select(glyph => glyph.Glyph)];
        }
    }

    [Theory]
    [InlineData("abc")]
    [InlineData("אבג")]
    [InlineData("ab אב 12 cd")]
    [InlineData("אב ab\nגד")]
    public void A_click_beside_a_character_puts_the_caret_there(string text)
    {
        using var host = new HeadlessHost();
        TextGenerator generator = Laid(text, plain);
        for (int i = 0; i < text.Length; i++)
        {
            CharacterPlace place = generator.Characters[i];
            if (place.Width == 0)
                continue;
            Vector2 middle = place.Cursor + new Vector2(place.Width / 2, -10), side = new(place.IsRightToLeft ? -1 : 1, 0);
            Assert.Equal(i, CaretGraphic.IndexAt(generator, text, middle - side));
            Assert.Equal(i + 1, CaretGraphic.IndexAt(generator, text, middle + side));
        }
    }
}
