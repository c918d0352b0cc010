using Engine.Application;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;

namespace Engine.Tests.Text;

public sealed class EmojiTests
{
    private const string Face = "😀", Thumb = "👍🏽", Family = "👩‍👧", Flag = "🇩🇪";

    private static TextGenerator Laid(string text, Font font, Color color)
    {
        var generator = new TextGenerator();
        generator.Generate(text, new TextSettings { Font = font, Size = 20, Color = color, Markup = true }, new(500, 100));
        return generator;
    }

    [Theory]
    [InlineData(TestFonts.Bitmap, Face, 1)]
    [InlineData(TestFonts.Bitmap, Thumb, 1)]
    [InlineData(TestFonts.Bitmap, Family + Flag, 2)]
    [InlineData(TestFonts.Bitmap, Face + "ab" + Thumb, 4)]
    [InlineData(TestFonts.Vector, Face, 1)]
    [InlineData(TestFonts.Vector, Family, 1)]
    // The font has no glyph for the pair, but it is still one character.
    [InlineData(TestFonts.Vector, "👧‍👩", 1)]
    public void An_emoji_is_one_character_with_all_that_joins_it(string fontName, string text, int characters)
    {
        using var host = new HeadlessHost();
        TextGenerator generator = Laid(text, TestFonts.Load(fontName), Color.White);
        Assert.Equal(characters, generator.Characters.Count(place => place.Width > 0));
        Assert.Equal(text.Length, generator.Characters.Count);
    }

    [Theory]
    [InlineData(TestFonts.Bitmap)]
    [InlineData(TestFonts.Vector)]
    public void An_emoji_keeps_its_colours_and_takes_only_the_opacity_of_the_text(string fontName)
    {
        using var host = new HeadlessHost();
        Font font = TestFonts.Load(fontName);
        GlyphAtlas atlas = Module<FontLibrary>.Current.Atlas;
        Laid("plain", font, Color.White);
        Assert.Equal(PixelFormat.R8, atlas.Texture.Format);

        TextGenerator generator = Laid("a😀", font, new(1, 0, 0, 0.5f));
        // The atlas started over in colour, which made the first letter's place stale.
        generator = Laid("a😀", font, new(1, 0, 0, 0.5f));
        UiVertex letter = generator.Vertices[0], emoji = generator.Vertices[4];
        Assert.Equal((new Color32(255, 0, 0, 128), 0f), (letter.Color, letter.Uv3.X));
        Assert.Equal((new Color32(255, 255, 255, 128), 1f), (emoji.Color, emoji.Uv3.X));
        Assert.All(PixelsOf(generator, 0), pixel => Assert.Equal(new Color32(255, 255, 255), pixel with { A = 255 }));
        Assert.Contains(PixelsOf(generator, 4), pixel => pixel.A == 255 && pixel.R != pixel.B);

        Color32[] PixelsOf(TextGenerator text, int quad)
        {
            Texture texture = atlas.Texture;
            Color32[] all = texture.Read();
            Vector2 topLeft = text.Vertices[quad].Uv0 * texture.Width, bottomRight = text.Vertices[quad + 2].Uv0 * texture.Width;
            return [.. from y in Enumerable.Range((int)bottomRight.Y, (int)(topLeft.Y - bottomRight.Y))
                       from x in Enumerable.Range((int)topLeft.X, (int)(bottomRight.X - topLeft.X))
                       select all[y * texture.Width + x]];
        }
    }

    [Fact]
    public void Labels_are_rebuilt_when_the_first_emoji_appears_and_then_cost_nothing()
    {
        using var host = new HeadlessHost();
        var canvas = new SceneObject("canvas").Add<Canvas>();
        Label plain = Add("plain"), emoji = Add("");
        host.Step();
        emoji.Font = TestFonts.Load(TestFonts.Bitmap);
        emoji.Text = Face + Family;
        host.Step();
        Texture atlas = Module<FontLibrary>.Current.Atlas.Texture;
        Assert.Equal(PixelFormat.Rgba8, atlas.Format);
        Assert.Same(atlas, plain.Drawn.Texture);
        Assert.Same(atlas, emoji.Drawn.Texture);
        Assert.Equal(0, Allocations.Of(() => host.Step()));

        Label Add(string text)
        {
            Label label = new SceneObject("label", canvas.Transform).Add<Label>();
            label.Text = text;
            return label;
        }
    }

    [Fact]
    public void A_coloured_atlas_only_grows_past_its_usual_size_for_texts_that_need_it_at_once()
    {
        using var host = new HeadlessHost();
        GlyphAtlas atlas = Module<FontLibrary>.Current.Atlas;
        Laid(Face, TestFonts.Load(TestFonts.Bitmap), Color.White);
        int letter = 'a';
        for (int frame = 0; frame < 100; frame++)
        {
            Font.Default.Prepare(char.ToString((char)(letter + frame % 26)), 100 + frame);
            Font.Default.Prepare("ABCDEFGHIJKLMNOPQRSTUVWXYZ", 100 + frame);
            host.Step(frames: 2);
        }

        Assert.Equal(2048, atlas.Texture.Width);
        for (int size = 100; size < 250; size++)
            Font.Default.Prepare("ABCDEFGHIJKLMNOPQRSTUVWXYZ", size);
        Assert.Equal(4096, atlas.Texture.Width);
    }
}
