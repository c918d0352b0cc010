using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;

namespace Client.Tests.Ui;

public sealed class TextEffectTests
{
    [Theory]
    [InlineData("ab<speed=0.5>cd", "a ab abc abc abc abc abc abcd")]
    [InlineData("<color=red>hi</color>", "<color=red>h</color> <color=red>hi</color>")]
    [InlineData("<b><i>x</i>y</b>", "<b><i>x</i></b> <b><i>x</i>y</b>")]
    [InlineData("a<speed=fast>b", "a ab")]
    [InlineData("<2", "< <2")]
    [InlineData("😀a", "😀 😀a")]
    public void A_typewriter_never_shows_partial_tags(string text, string steps)
    {
        using var host = new HeadlessHost();
        TypeWriterText label = Typewriter(host);
        bool isDone = false;
        label.onComplete = () => isDone = true;
        label.Text = text;
        List<string> shown = [label.Text];
        for (int i = 0; i < 20 && !isDone; i++)
        {
            host.Step(0.1001f);
            if (!isDone)
                shown.Add(label.Text);
        }

        // The last character's delay also passes before onComplete is invoked.
        Assert.Equal(steps.Split(' ')[^1], shown[^1]);
        Assert.Equal(steps.Split(' '), shown.Take(steps.Split(' ').Length));
    }

    [Fact]
    public void A_typewriter_hidden_halfway_finishes_when_it_is_shown_again()
    {
        using var host = new HeadlessHost();
        TypeWriterText label = Typewriter(host);
        int completions = 0;
        label.onComplete = () => completions++;
        label.Text = "abc";
        label.SceneObject.Active = false;
        label.SceneObject.Active = true;
        host.Step(0.2f, 5);
        // A finished text stays as it is.
        label.SceneObject.Active = false;
        label.SceneObject.Active = true;
        Assert.Equal(("abc", 1), (label.Text, completions));
    }

    [Fact]
    public void A_typewriter_can_be_skipped_and_restarted_from_its_callback()
    {
        using var host = new HeadlessHost();
        TypeWriterText label = Typewriter(host);
        TypeWriterText fresh = Make<TypeWriterText>(), fast = Make<TypeWriterText>();
        fresh.Text = fast.Text = "at once";
        fresh.ShowAll();
        fast.typeSpeed = 0.01f;
        host.Step(0.0101f, 3);
        Assert.Equal(("at once", "at "), (fresh.Text, fast.Text));
        // A long frame makes up for its length.
        host.Step(0.03f);
        Assert.Equal("at onc", fast.Text);

        label.onComplete = () => Assert.Fail("ShowAll must not invoke onComplete.");
        label.Text = "one<speed=2> two";
        label.ShowAll();
        Assert.Equal("one two", label.Text);
        label.Text = "three";
        label.ShowAll();
        Assert.Equal("three", label.Text);
        label.Text = "three";
        Assert.Equal("three", label.Text);

        label.onComplete = () =>
        {
            label.onComplete = () => label.Text = "c";
            label.Text = "b";
        };
        label.Text = "a";
        host.Step(0.2f, 3);
        Assert.Equal("c", label.Text);

        label.SceneObject.Active = false;
        label.Text = "hidden";
        label.SceneObject.Active = true;
        Assert.Equal("h", label.Text);

        label.Text = "<color=red";
        Assert.Equal("", label.Text);
        Assert.Equal("color flag error ~~~~", Assert.Single(host.Entries).Text);
    }

    [Theory]
    [InlineData(TextAnchor.UpperLeft, "abc", "0 10 20")]
    [InlineData(TextAnchor.MiddleRight, "abc", "-20 -10 0")]
    [InlineData(TextAnchor.LowerCenter, "abc", "-10 0 10")]
    [InlineData(TextAnchor.LowerCenter, "ab", "-5 5")]
    [InlineData(TextAnchor.UpperLeft, "ab\ncd", "0 10 0 10")]
    [InlineData(TextAnchor.LowerCenter, "<b>ab</b>c\n<i>de</i>", "-10 0 10 -5 5")]
    public void Letter_spacing_keeps_the_alignment(TextAnchor anchor, string text, string moves)
    {
        using var host = new HeadlessHost();
        Label label = Make<Label>();
        (label.Text, label.Anchor) = (text, anchor);
        Assert.Equal(moves, string.Join(' ', SpacingMoves(host, label)));
    }

    [Theory]
    [InlineData(TextAnchor.UpperLeft, "0 10 20 0 10")]
    [InlineData(TextAnchor.UpperRight, "-20 -10 0 -10 0")]
    public void Letter_spacing_keeps_the_alignment_of_wrapped_lines(TextAnchor anchor, string moves)
    {
        using var host = new HeadlessHost();
        Label label = Make<Label>();
        (label.Anchor, label.Text, label.Rectangle.SizeDifference) = (anchor, "abc de", new(70, 300));
        Assert.Equal(moves, string.Join(' ', SpacingMoves(host, label)));
    }

    [Fact]
    public void Gradients_colour_each_glyph_from_edge_to_edge()
    {
        using var host = new HeadlessHost();
        Label label = Make<Label>();
        label.Text = "a";
        Color32 red = new(255, 0, 0), blue = new(0, 0, 255), white = new(255, 255, 255);
        label.Color = new(1, 1, 1, 0.2f);
        var simple = label.SceneObject.Add<TextGradientSimple>();
        (simple.topColor, simple.bottomColor) = (red, blue);
        Assert.Equal([red, red, blue, blue], Colors(simple));
        simple.isVertical = false;
        Assert.Equal([red, blue, blue, red], Colors(simple));
        simple.isMultiplyTextColor = true;
        Assert.Equal(254, Colors(simple)[0].R);

        var multiple = label.SceneObject.Add<TextGradientMultiply>();
        Assert.Empty(Colors(multiple));
        multiple.gradientColor.Keys.AddRange([(0, red), (0.25f, white), (1, blue)]);
        Assert.Equal([red, red, white, white, white, white, blue, blue], Colors(multiple));
        VertexBuffer buffer = Quad();
        multiple.AdjustMesh(buffer);
        Assert.Equal((7.5f, 0.75f), (buffer[3].Position.Y, buffer[3].Uv0.Y));
        multiple.isVertical = false;
        buffer = Quad();
        multiple.AdjustMesh(buffer);
        Assert.Equal((2.5f, white with { A = 51 }), (buffer[1].Position.X, buffer[1].Color));

        static Color32[] Colors(TextGradientSimple effect)
        {
            VertexBuffer buffer = Quad();
            effect.AdjustMesh(buffer);
            Assert.All(Enumerable.Range(0, buffer.Count), i => Assert.Equal(51, buffer[i].Color.A));
            return [.. Enumerable.Range(0, buffer.Count).Select(i => buffer[i].Color with { A = 255 })];
        }
    }

    [Fact]
    public void An_underline_is_as_wide_as_its_text()
    {
        using var host = new HeadlessHost();
        Label label = Make<Label>();
        label.Canvas!.Camera = new SceneObject("camera").Add<Camera>();
        label.Transform.LocalAngles = new(0, 0, 10);
        label.Text = "underlined";
        var underline = label.SceneObject.Add<UnderLineText>();
        underline.linkText = label;
        host.Step();
        Label line = label.Transform.Find("Underline")!.SceneObject.Get<Label>()!;
        Assert.Equal('_', line.Text.Distinct().Single());
        Assert.InRange(line.PreferredWidth / label.PreferredWidth, 0.9f, 1.1f);
        Assert.Equal(label.Rectangle.Rect, line.Rectangle.Rect);
        // The line lies in the label's plane, wherever the canvas is.
        Assert.Equal((Vector3.Zero, Vector3.Zero), (line.Transform.LocalPosition, line.Transform.LocalAngles));
        host.Step();
        Assert.Equal(0, line.Transform.ChildCount);

        int clicked = 0;
        underline.CreateLink(label, () => clicked++);
        label.SceneObject.Get<Button>()!.Clicked.Invoke();
        Assert.Equal(1, clicked);
        underline.underLineText = "\u200b";
        underline.CreateLink(label, null);
        Assert.Null(label.Transform.Child(0).SceneObject.Get<Button>());
    }

    [Fact]
    public void A_copied_or_reused_link_has_one_underline_as_wide_as_its_own_text()
    {
        using var host = new HeadlessHost();
        Label first = Make<Label>();
        first.Text = "shop";
        first.SceneObject.Add<UnderLineText>().linkText = first;
        host.Step(frames: 2);
        Label row = EngineObject.Clone(first, first.Transform.Parent);
        row.Text = "a shop with a long name";
        host.Step(frames: 2);
        AssertUnderlined(row);
        row.Text = "bank";
        row.SceneObject.Get<UnderLineText>()!.CreateLink(row, null);
        AssertUnderlined(row);
        AssertUnderlined(first);

        static void AssertUnderlined(Label label)
        {
            Label line = Assert.Single(label.SceneObject.GetAllBelow<Label>(), part => part != label);
            Assert.InRange(line.PreferredWidth / label.PreferredWidth, 0.8f, 1.2f);
        }
    }

    [Fact]
    public void Letter_spacing_moves_rich_text_as_it_moves_a_label()
    {
        using var host = new HeadlessHost();
        Assert.Equal([0, 10, 30, 40, 0, 10], Moves(Make<Label>(), "ab cd\nef"));
        // One character of two glyphs, since no font joins these emojis. The second glyph comes last.
        Assert.Equal([0, 10, 20, 10], Moves(Make<Label>(), "a😀\u200D😀b"));
        Assert.Equal([0, 10, 30, 40, 0, 10], Moves(Make<CustomRichText.RichText>(), "ab <quon=1#shop>cd</quon>\nef"));
        Assert.Equal([0, 10, 0, 10], Moves(Make<CustomRichText.RichText>(), "a<quon=0>gem</quon>b\nef"));

        float[] Moves(Label label, string text)
        {
            label.Text = text;
            if (label is CustomRichText.RichText rich)
                rich.HasHrefClickUnderLine = false;
            return SpacingMoves(host, label);
        }
    }

    [Fact]
    public void Letter_spacing_that_is_switched_off_is_gone()
    {
        using var host = new HeadlessHost();
        Label label = Make<Label>();
        label.Text = "ab";
        SpacingMoves(host, label);
        List<float> lefts = label.SceneObject.Get<Reader>()!.Lefts;
        float spaced = lefts[1];
        label.SceneObject.Get<TextSpacing>()!.Enabled = false;
        host.Step();
        Assert.Equal(spaced - 10, lefts[1], 0.01f);
    }

    /// <summary>How far a spacing of 10 moves each visible glyph.</summary>
    private static float[] SpacingMoves(HeadlessHost host, Label label)
    {
        var spacing = label.SceneObject.Add<TextSpacing>();
        float[] before = Lefts(host, label);
        spacing.Spacing = 10;
        return [.. Lefts(host, label).Zip(before, (after, was) => MathF.Round(after - was))];
    }

    private static VertexBuffer Quad()
    {
        var buffer = new VertexBuffer();
        var corner = new UiVertex { Color = new(255, 255, 255, 51) };
        buffer.AddQuad([
            corner with { Position = new(0, 10, 0), Uv0 = new(0, 1) }, corner with { Position = new(10, 10, 0), Uv0 = new(1, 1) },
            corner with { Position = new(10, 0, 0), Uv0 = new(1, 0) }, corner with { Position = new(0, 0, 0) },
        ]);
        return buffer;
    }

    private static float[] Lefts(HeadlessHost host, Label label)
    {
        var reader = label.SceneObject.Get<Reader>() ?? label.SceneObject.Add<Reader>();
        label.MarkVerticesDirty();
        host.Step();
        return [.. reader.Lefts];
    }

    private static TypeWriterText Typewriter(HeadlessHost host)
    {
        TypeWriterText label = Make<TypeWriterText>();
        host.Step();
        return label;
    }

    private static T Make<T>() where T : Label
    {
        var canvas = new SceneObject("canvas");
        canvas.Add<Canvas>();
        var label = new SceneObject("label", canvas.Transform).Add<T>();
        label.Rectangle.SizeDifference = new(500, 300);
        label.FontSize = 30;
        return label;
    }

    /// <summary>Records the left edge of each visible glyph.</summary>
    private sealed class Reader : StageBehaviour, IMeshEffect
    {
        public List<float> Lefts { get; } = [];

        public void AdjustMesh(VertexBuffer buffer)
        {
            Lefts.Clear();
            for (int i = 0; i + 4 <= buffer.Count; i += 4)
            {
                if (buffer[i].Position != buffer[i + 2].Position)
                    Lefts.Add(buffer[i].Position.X);
            }
        }
    }
}
