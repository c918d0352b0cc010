using Engine.Hosting;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;
using Text = CustomRichText.RichText;

namespace Client.Tests.Ui.RichText;

public sealed class RichTextTests
{
    private readonly List<string> clicks = [];

    /// <summary>The screen is half the canvas's size, so that mixing up pixels and canvas units fails the test.</summary>
    [Fact]
    public void A_wrapped_link_is_clickable_on_each_line()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 200, Height = 200 });
        Text text = Make("<quon=3#buy#42>WWWWW WWWWW</quon> <quon=4>end</quon>");
        host.Step();
        List<CharacterPlace> characters = text.Generator.Characters;
        Assert.True(characters[6].Cursor.Y < characters[0].Cursor.Y);
        ClickOn(characters[2]);
        ClickOn(characters[7]);
        ClickOn(characters[^1]);
        Click(text, new(0, -150));
        Assert.Equal(["3 buy 42", "3 buy 42", "4  ", "beside"], clicks);

        text.SceneObject.Active = false;
        text.Text = "no links";
        text.SceneObject.Active = true;
        host.Step();
        ClickOn(characters[0]);
        Assert.Equal("beside", clicks[^1]);

        void ClickOn(CharacterPlace character) => Click(text, character.Cursor + new Vector2(character.Width / 2, -text.FontSize / 2f));
    }

    [Fact]
    public void A_wrapped_link_ends_with_the_last_letter_of_the_line()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 200, Height = 200 });
        Text text = Make("<quon=1>WWWWW WWWWW</quon>");
        float width = 0;
        Text.OnHrefClick.Add((_, _, _, size) => width = size.X);
        host.Step();
        CharacterPlace first = text.Generator.Characters[0], last = text.Generator.Characters[4];
        Click(text, last.Cursor + new Vector2(1, -text.FontSize / 2f));
        Assert.Equal(last.Cursor.X + last.Width - first.Cursor.X, width, 0.01f);
    }

    [Fact]
    public void A_link_in_a_text_from_right_to_left_has_one_box()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 200, Height = 200 });
        Text text = Make("אב <quon=5>גדה</quon> ab");
        var mesh = text.SceneObject.Add<LastQuad>();
        host.Step();
        List<CharacterPlace> characters = text.Generator.Characters;
        foreach (int i in (int[])[3, 4, 5, 0, 8])
            Click(text, characters[i].Cursor + new Vector2(characters[i].Width / 2, -text.FontSize / 2f));
        Assert.Equal(["5  ", "5  ", "5  ", "beside", "beside"], clicks);
        Assert.Equal(characters[3].Cursor.X + characters[3].Width - characters[5].Cursor.X, mesh.Width, 0.01f);
    }

    [Theory]
    [InlineData("<size=100>B</size> <quon=9>x</quon>")]
    [InlineData("B <quon=9><size=12>x</size></quon>")]
    public void A_link_is_hit_on_its_own_glyphs_in_a_line_of_mixed_sizes(string value)
    {
        using var host = new HeadlessHost(new HostSettings { Width = 200, Height = 200 });
        Text text = Make(value);
        text.FontSize = value[0] == 'B' ? 100 : 12;
        host.Step();
        Vector3 topLeft = text.Generator.Vertices[^4].Position, bottomRight = text.Generator.Vertices[^2].Position;
        Vector3 center = (topLeft + bottomRight) / 2;
        Click(text, new(center.X, center.Y));
        Click(text, new(center.X, center.Y + 30));
        Assert.Equal(["9  ", "beside"], clicks);
    }

    [Theory]
    [InlineData("<size=100>B</size> <quon=9>x</quon>", 12)]
    [InlineData("B <quon=9><size=12>x</size></quon>", 100)]
    public void An_underline_lies_just_below_the_glyphs_of_its_link(string value, int fontSize)
    {
        using var host = new HeadlessHost();
        Text text = Make(value);
        text.FontSize = fontSize;
        var mesh = text.SceneObject.Add<LastQuad>();
        host.Step();
        float glyphBottom = text.Generator.Vertices[^1].Position.Y;
        Assert.InRange(mesh.Top, glyphBottom - 2, glyphBottom + 2);
        Assert.InRange(mesh.Bottom, glyphBottom - 4, glyphBottom + 1);
    }

    [Fact]
    public void Text_is_shown_without_atlases()
    {
        using var host = new HeadlessHost();
        Text text = Make("ab<quon=0>gem</quon>");
        text.m_SpriteAtlas = null!;
        host.Step();
        Assert.Empty(host.Entries);
        Assert.NotEmpty(text.Generator.Vertices);
    }

    [Theory]
    [InlineData("<quon=1#")]
    [InlineData("<quon=1>")]
    public void A_flood_of_unclosed_tags_is_plain_text(string tag)
    {
        using var host = new HeadlessHost();
        Text text = Make(string.Concat(Enumerable.Repeat(tag, 65_536)));
        host.Step();
        Assert.Empty(host.Entries);
        Assert.NotEmpty(text.Generator.Vertices);
    }

    [Fact]
    public void Inline_sprites_are_drawn_at_their_placeholders()
    {
        using var host = new HeadlessHost(new HostSettings { Width = 200, Height = 200 });
        Text text = Make("ab<quon=0#20#30>gem</quon>c");
        text.m_SpriteAtlas = [Sheets.Make("icons", 16, "gem")];
        text.Rectangle.Pivot = new(0, 1);
        host.Step();
        CustomRichText.SpriteGraphic drawn = text.m_SpriteGraphic[0]!;
        Assert.Equal(("icons", text.Transform, text.SceneObject.Layer), (drawn.Name, drawn.Transform.Parent, drawn.SceneObject.Layer));
        Vector2 place = text.Generator.Characters[2].Cursor;
        Vector3[] corners = drawn.GetMesh().Positions;
        Vector3 corner = text.Transform.ToLocal(drawn.Transform.ToWorld(corners[3]));
        Assert.Equal((place.X, place.Y - 0.1f * text.FontSize), (corner.X, corner.Y), (a, b) => MathF.Abs(a.X - b.X) + MathF.Abs(a.Item2 - b.Item2) < 0.01f);
        Assert.Equal(new Vector3(20, 30, 0), corners[1] - corners[3]);
        Assert.Same(text.m_SpriteAtlas[0]!.All[0].Texture, drawn.Drawn.Texture);
        text.Color = new(1, 0, 0, 0.2f);
        host.Step();
        Assert.Equal(new Color32(255, 255, 255, 51), drawn.GetMesh().Colors[0]);

        // A sprite on a truncated line is hidden with it.
        text.Rectangle.SizeDifference = new(300, 5);
        host.Step();
        Assert.Equal(corners[0], corners[2]);

        EngineObject.DestroyNow(drawn.SceneObject);
        text.Text = "<quon=0>gem</quon>";
        host.Step();
        Assert.NotNull(text.m_SpriteGraphic[0]);
    }

    [Fact]
    public void Rebuilding_an_unchanged_text_does_not_allocate()
    {
        using var host = new HeadlessHost();
        Text text = Make("<quon=3>link</quon> <quon=0>gem</quon>");
        text.m_SpriteAtlas = [Sheets.Make("icons", 16, "gem")];
        Assert.Equal(0, Allocations.Of(() =>
        {
            text.Color = text.Color == Color.White ? Color.Black : Color.White;
            host.Step();
        }));
    }

    private static void Click(Text text, Vector2 local)
    {
        Vector3 screen = text.Transform.ToWorld(new(local, 0));
        text.PointerClicked(new PointerEvent { Position = new(screen.X, screen.Y) });
    }

    private Text Make(string value)
    {
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        canvas.Add<CanvasFitter>().Reference = new(400, 400);
        var text = new SceneObject("text", canvas.Transform).Add<Text>();
        text.Rectangle.SizeDifference = new(300, 300);
        (text.FontSize, text.Text) = (40, value);
        text.OnHrefClickEventEmpty = () => clicks.Add("beside");
        Text.OnHrefClick.Add((id, name, parameter, size) =>
        {
            Assert.True(size.X > 0 && size.Y > 0);
            clicks.Add($"{id} {name} {parameter}");
        });
        return text;
    }

    private sealed class LastQuad : StageBehaviour, IMeshEffect
    {
        public float Top { get; private set; }
        public float Bottom { get; private set; }
        public float Width { get; private set; }

        public void AdjustMesh(VertexBuffer buffer)
        {
            Vector3 topLeft = buffer[buffer.Count - 4].Position, bottomRight = buffer[buffer.Count - 2].Position;
            (Top, Bottom, Width) = (topLeft.Y, bottomRight.Y, bottomRight.X - topLeft.X);
        }
    }
}
