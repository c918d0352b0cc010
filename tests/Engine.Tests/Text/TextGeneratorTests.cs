using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Assets;
using Engine.Hosting;
using Engine.Scene;
using Engine.Text;
using SkiaSharp;

namespace Engine.Tests.Text;

public sealed class TextGeneratorTests
{
    private static readonly TextSettings plain = new()
    {
        Size = 20,
        Markup = true,
        Color = Color.White,
        Horizontal = TextOverflow.Overflow,
        Vertical = TextOverflow.Overflow,
    };

    private static TextGenerator Laid(string text, TextSettings settings, float width = 500, float height = 500)
    {
        var generator = new TextGenerator();
        generator.Generate(text, settings, new(width, height));
        return generator;
    }

    /// <summary>The text of each laid-out line.</summary>
    private static string[] Lines(string text, TextGenerator generator) =>
        [.. generator.Lines.Select((line, i) =>
            text[line.Start..(i + 1 < generator.Lines.Count ? generator.Lines[i + 1].Start : generator.Characters.Count)])];

    [Theory]
    [InlineData("a b", 3, 2)]
    [InlineData("a\tb\r\n", 5, 3)]
    [InlineData("中　文", 3, 3)]
    [InlineData("<b>a</b>", 8, 1)]
    [InlineData("<x>a</b>", 8, 8)]
    [InlineData("fi", 2, 2)]
    [InlineData("e\u0301\u0323x", 4, 3)]
    [InlineData("a\0\u200Bb", 4, 2)]
    [InlineData("<quad size=0 width=1 height=1 />", 32, 0)]
    [InlineData("", 0, 0)]
    public void Every_code_unit_has_a_position_and_every_visible_glyph_a_quad(string text, int places, int quads)
    {
        using var host = new HeadlessHost();
        TextGenerator generator = Laid(text, plain);
        Assert.Equal((places, quads), (generator.Characters.Count, generator.Vertices.Count / 4));
    }

    [Fact]
    public void A_combining_mark_that_the_font_lacks_takes_no_room()
    {
        using var host = new HeadlessHost();
        var generator = new TextGenerator();
        generator.Generate("ب\u0301", new TextSettings { Font = TestFonts.Load(TestFonts.Arabic), Size = 20 }, new(500, 100));
        Assert.Equal(0, generator.Characters[1].Width);
    }

    [Fact]
    public void A_placeholder_reserves_its_space_and_samples_the_transparent_texel()
    {
        using var host = new HeadlessHost();
        TextGenerator generator = Laid("A<quad size=20 width=1 height=1 />B",
            plain with { Scale = 0.7f, Anchor = TextAnchor.MiddleCenter, Pivot = new(0.3f) });
        CharacterPlace place = generator.Characters[1];
        Span<UiVertex> quad = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(generator.Vertices).Slice(4, 4);
        Assert.Equal(new Vector3(place.Cursor, 0), quad[3].Position);
        Assert.Equal(20f, place.Width);
        Assert.Equal(20f, quad[1].Position.Y - quad[2].Position.Y, 0.001f);
        Assert.Equal(20f, quad[1].Position.X - quad[0].Position.X, 0.001f);
        foreach (UiVertex vertex in quad)
            Assert.Equal(Vector2.Zero, vertex.Uv0);
        Assert.Equal(place.Cursor.X + 20, generator.Characters[^1].Cursor.X, 0.001f);
    }

    [Theory]
    [InlineData("one two three", "one two t", "one two |three")]
    [InlineData("one    two", "one t", "one    |two")]
    [InlineData("中文中文，中文", "中文中文", "中文中|文，中文")]
    [InlineData("中文（中文", "中文（", "中文|（中文")]
    [InlineData("unbreakable", "unbre", "unbre|akabl|e")]
    [InlineData("a\n\nb\n", "a", "a\n|\n|b\n|")]
    [InlineData("well-known", "well-kno", "well-|known")]
    [InlineData("one\u200Btwo\u200Bthree", "onetwoth", "one\u200Btwo\u200B|three")]
    [InlineData("中文中・中文", "中文中", "中文|中・中|文")]
    public void Lines_break_at_spaces_hyphens_and_between_CJK_characters(string text, string widest, string lines)
    {
        using var host = new HeadlessHost();
        float width = new TextGenerator().PreferredWidth(widest, plain) + 0.1f;
        Assert.Equal(lines.Split('|'), Lines(text, Laid(text, plain with { Horizontal = TextOverflow.Wrap }, width)));
    }

    [Fact]
    public void Only_lines_that_fit_are_laid_out()
    {
        using var host = new HeadlessHost();
        const string text = "one\ntwo\nthree";
        TextGenerator generator = Laid(text, plain with { Vertical = TextOverflow.Wrap }, 500, 45);
        Assert.Equal(["one\n", "two\n"], Lines(text, generator));
        Assert.Equal(8, generator.Characters.Count);
    }

    [Theory]
    [InlineData(TextAnchor.UpperLeft, 0, 100)]
    [InlineData(TextAnchor.MiddleCenter, 40, 60)]
    [InlineData(TextAnchor.LowerRight, 80, 20)]
    public void A_glyph_extends_one_font_size_below_its_aligned_cursor(TextAnchor anchor, float x, float y)
    {
        using var host = new HeadlessHost();
        TextGenerator generator = Laid("中", plain with { Anchor = anchor }, 100, 100);
        Assert.Equal(new Vector2(x, y), generator.Characters[0].Cursor);
        Assert.InRange(generator.Vertices[0].Position.Y, y - 5, y + 2);
        Assert.InRange(generator.Vertices[3].Position.Y, y - 21, y - 17);
    }

    [Fact]
    public void A_text_fits_into_its_preferred_size()
    {
        using var host = new HeadlessHost();
        const string text = "The quick brown fox 敏捷的棕色狐狸 jumps";
        var generator = new TextGenerator();
        TextSettings wrapping = plain with { Horizontal = TextOverflow.Wrap, Vertical = TextOverflow.Wrap };
        float width = generator.PreferredWidth(text, wrapping);
        Assert.Single(Laid(text, wrapping, width).Lines);
        Assert.Equal(2, Laid(text, wrapping, width - 1).Lines.Count);
        Assert.Equal(48f, generator.PreferredHeight(text, wrapping, width - 1), 0.01f);
        Assert.Equal(text.Length, Laid(text, wrapping, 100, generator.PreferredHeight(text, wrapping, 100)).Characters.Count);
    }

    [Fact]
    public void A_markup_tag_applies_until_its_closing_tag()
    {
        using var host = new HeadlessHost();
        const string text = "a<color=#ff000080>a<size=40>a</color>a</size>a<color=red>a";
        TextGenerator generator = Laid(text, plain with { Color = new(0, 0, 1, 0.5f) });
        Color32[] colors = [.. generator.Vertices.Where((_, i) => i % 4 == 0).Select(vertex => vertex.Color)];
        Color32 blue = new(0, 0, 255, 128), red = new(255, 0, 0, 64);
        Assert.Equal([blue, red, red, blue, blue, new(255, 0, 0, 128)], colors);
        float[] widths = [.. generator.Characters.Where(place => place.Width > 0).Select(place => place.Width / generator.Characters[0].Width)];
        Assert.Equal([1, 1, 2, 2, 1, 1], widths);
    }

    [Fact]
    public void Deeply_nested_tags_close_innermost_first()
    {
        using var host = new HeadlessHost();
        const int depth = 40_000;
        string text = "<size=40>" + string.Concat(Enumerable.Repeat("<size=10>", depth)) + "a"
            + string.Concat(Enumerable.Repeat("</size>", depth)) + "a</size>a";
        Assert.Equal([10, 40, 20], Laid(text, plain).Characters.Where(place => place.Width > 0).Select(place => place.Size));
    }

    [Fact]
    public void A_font_that_is_no_longer_used_leaves_memory()
    {
        bool isFreed = false;
        DrawOne();
        // Its parts are freed one after another.
        for (int i = 0; i < 4; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }

        Assert.True(isFreed);

        // A separate method, so that no local variable of the test keeps the font alive.
        [MethodImpl(MethodImplOptions.NoInlining)]
        void DrawOne()
        {
            using Stream file = typeof(TestFonts).Assembly.GetManifestResourceStream(TestFonts.Arabic)!;
            byte[] bytes = GC.AllocateUninitializedArray<byte>((int)file.Length, pinned: true);
            file.ReadExactly(bytes);
            using var data = SKData.Create(Marshal.UnsafeAddrOfPinnedArrayElement(bytes, 0), bytes.Length, (_, _) => isFreed = true, bytes);
            var canvas = new SKBitmap(64, 64);
            new FontFace(SKTypeface.FromData(data)).Draw(1, 20, default, 0, ref canvas);
            canvas.Dispose();
        }
    }

    [Fact]
    public void Fonts_come_from_files_and_a_broken_one_is_reported()
    {
        using var host = new HeadlessHost();
        using var installed = SKFontManager.Default.MatchCharacter('A').OpenStream();
        byte[] file = new byte[installed.Length];
        installed.Read(file, file.Length);
        string path = Folders.Temporary + "/fonts.bundle";
        Bundle.Write(path, [("good.ttf", file), ("cut.ttf", file[..1000]), ("wrong.otf", [1, 2, 3])]);
        Bundle bundle = Bundle.Open(path)!;
        Font font = bundle.Load<Font>("good.ttf")!;
        Assert.InRange(font.Advance('A', 100), 40, 90);
        Assert.Equal(Font.Default.Advance('中', 100), font.Advance('中', 100));
        Assert.Empty(host.Entries);
        Assert.Null(bundle.Load<Font>("cut.ttf"));
        Assert.Null(bundle.Load<Font>("wrong.otf"));
        Assert.Equal(2, host.Entries.Count);
        EngineObject.DestroyNow(font);
        Assert.Equal(2, Laid("ab", plain with { Font = font }).Characters.Count);
    }

    [Fact]
    public void A_full_glyph_atlas_grows_and_raises_WasReset()
    {
        using var host = new HeadlessHost();
        GlyphAtlas atlas = Module<FontLibrary>.Current.Atlas;
        int renewals = 0;
        atlas.WasReset += () => renewals++;
        for (int i = 0; i < 500; i++)
            Font.Default.Prepare(char.ToString((char)('一' + i)), 250);
        Assert.Equal((3, 4096), (renewals, atlas.Texture.Width));
    }
}
