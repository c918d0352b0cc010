using Engine.Application;
using Engine.Input;
using Engine.Tests.Text;
using Engine.Text;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class TextFieldTests
{
    [Fact]
    public void A_field_behind_a_modal_dialog_takes_no_keys_until_the_dialog_is_gone()
    {
        using var ui = new UiScene();
        var (field, events) = Add(ui, 200, 30);
        ui.Click(field);
        var dialog = ui.Add<SpriteImage>(0, 0, 400, 300);
        ui.Host.Step();
        ui.Strike(Key.Enter);
        ui.Host.Type("hidden");
        ui.Host.Step();
        Assert.Empty(events);
        Assert.Null(Module<InputState>.Current.TypingArea);

        dialog.SceneObject.Active = false;
        ui.Host.Step();
        Assert.NotNull(Module<InputState>.Current.TypingArea);
        ui.Host.Type("seen");
        ui.Host.Step();
        Assert.Equal("seen", field.Text);
        Assert.Equal(0, Allocations.Of(() => ui.Host.Step()));
    }

    [Fact]
    public void A_field_scrolled_out_of_view_keeps_the_keys_in_front_of_a_background()
    {
        using var ui = new UiScene();
        ui.Add<SpriteImage>(0, 0, 400, 300);
        var (field, _) = Add(ui, 200, 30);
        field.Transform.SetParent(ui.Add<ClipRectangle>(0, 0, 200, 100).Transform, keepWorld: false);
        ui.Click(field);
        field.Target!.Rectangle.AnchoredPosition = new(0, -150);
        ui.Host.Type("typed");
        ui.Host.Step();
        Assert.Equal(("typed", true), (field.Text, field.IsEditing));
    }

    [Fact]
    public void Typing_raises_events_but_setting_the_text_does_not()
    {
        using var ui = new UiScene();
        var (field, events) = Add(ui, 200, 30);
        field.Placeholder = ui.Add<Label>(0, 0, 200, 30, field);
        field.Text = "set";
        ui.Host.Type("nobody listens");
        ui.Host.Step();
        Assert.Empty(events);
        ui.Click(field, new(90, 0));
        ui.Host.Type("你好");
        ui.Strike(Key.Backspace);
        Assert.Equal(["set你好", "set你"], events);
        ui.Strike(Key.Enter);
        ui.Host.Type("later");
        ui.Host.Step();
        Assert.Equal(("ended set你", 3, 0f), (events[^1], events.Count, field.Placeholder.DrawnAlpha));
        ui.Click(field);
        ui.Click(field, new(0, -100));
        Assert.Equal(4, events.Count);
        field.Text = null;
        Assert.Equal(1, field.Placeholder.DrawnAlpha);
    }

    [Theory]
    [InlineData("one two", "Home Right Delete", "oe two")]
    [InlineData("one two", "Ctrl+Left Backspace", "onetwo")]
    [InlineData("one two", "Shift+Home Delete", "")]
    [InlineData("one two", "Left Left Shift+Right Ctrl+X End Ctrl+V Ctrl+V", "one toww")]
    [InlineData("one two", "Ctrl+A Ctrl+C Right Ctrl+V", "one twoone two")]
    [InlineData("one two", "Ctrl+Backspace", "one ")]
    [InlineData("one two", "Home Ctrl+RightAlt+A Delete", "ne two")]
    [InlineData("e\u0301\U0001F600", "Left Backspace", "\U0001F600")]
    [InlineData("e\u0301\U0001F600", "Backspace", "e\u0301")]
    [InlineData("a👩‍👧b", "Left Backspace", "ab")]
    [InlineData("a 👍🏽👩‍❤️‍👨 b", "Home Ctrl+Right Ctrl+Shift+Right Delete", "a b")]
    [InlineData("🇩🇪🇫🇷🇬🇧🇩🇪🇫🇷🇬🇧🇩🇪🇫🇷🇬🇧🇩🇪", "End Left Left Backspace", "🇩🇪🇫🇷🇬🇧🇩🇪🇫🇷🇬🇧🇩🇪🇬🇧🇩🇪")]
    // In a paragraph that runs to the left, so does the caret.
    [InlineData("אבג", "Home Left Delete", "אג")]
    [InlineData("אבג", "Home Left Shift+Left Left Backspace", "אג")]
    public void Keys_move_select_copy_and_delete(string text, string keys, string result)
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        field.Text = text;
        ui.Click(field, new(95, 0));
        Strike(ui, keys);
        Assert.Equal(result, field.Text);
    }

    [Theory]
    [InlineData(12, "line 1\n")]
    [InlineData(0, "line 0\n")]
    [InlineData(1000, "line 7\n")]
    public void ScrollTo_puts_a_line_on_top_but_not_past_the_last_page(int index, string top)
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 70);
        field.Multiline = true;
        field.Text = string.Join('\n', Enumerable.Range(0, 10).Select(i => $"line {i}"));
        field.ScrollTo(index);
        Assert.StartsWith(top, field.TextLabel!.Text);
    }

    [Fact]
    public void Arrow_keys_move_between_lines_and_only_visible_lines_are_laid_out()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 70);
        field.Multiline = true;
        field.Text = string.Join('\n', Enumerable.Range(0, 5000).Select(i => $"line {i:0000}"));
        ui.Host.Step();
        Assert.StartsWith("line 0000\nline 0001", field.TextLabel!.Text);
        Assert.InRange(field.TextLabel.Text.Length, 20, 200);
        ui.Click(field, new(90, 24));
        Strike(ui, "Down Down Down Down Left Enter");
        Assert.Contains("line 000\n4\nline 0005", field.Text);
        Assert.StartsWith("line 0003\nline 000\n4", field.TextLabel.Text);
        Strike(ui, "Ctrl+End Up Up Home Delete");
        Assert.EndsWith("line 4996\nine 4997\nline 4998\nline 4999", field.Text);
        Strike(ui, "Up Up End Enter Enter");
        Assert.EndsWith("line 4995\n\n\nline 4996\nine 4997\nline 4998\nline 4999", field.Text);

        field.TextLabel.Rectangle.SizeDifference = new(60, 100);
        field.Text = "mmm i mmm i mmm";
        ui.Host.Step();
        Strike(ui, "Ctrl+Home End Down");
        ui.Host.Type("1");
        Strike(ui, "Down Down");
        ui.Host.Type("2");
        ui.Host.Step();
        Assert.Equal("mmm i1 mmm i2 mmm", field.Text);
    }

    [Fact]
    public void Turning_the_wheel_slowly_scrolls_a_text_field()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 100);
        (field.Multiline, field.Text) = (true, string.Join('\n', Enumerable.Range(10, 90)));
        ui.Host.Step();
        ui.MoveTo(UiScene.Middle(field));
        for (int i = 0; i < 16; i++)
        {
            Module<InputState>.Current.TurnWheel(new(0, -0.125f));
            ui.Host.Step();
        }

        Assert.StartsWith("16", field.TextLabel!.Text);
    }

    [Fact]
    public void The_caret_moves_straight_up_in_an_Arabic_text()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 100);
        (field.Multiline, field.Text) = (true, "ببب\nببب");
        field.TextLabel!.Font = TestFonts.Load(TestFonts.Arabic);
        ui.Click(field);
        Strike(ui, "Ctrl+End Home");
        ui.Host.Type("ببب");
        Strike(ui, "Up");
        ui.Host.Type("ا");
        ui.Host.Step();
        // Both lines begin at the left edge, so the middle of the second is below the start of the first.
        Assert.Equal("اببب\nبببببب", field.Text);
    }

    [Fact]
    public void The_visible_part_follows_the_label_size_and_the_caret_avoids_surrogate_pairs()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 60, 30);
        field.Text = "a long text";
        ui.Host.Step();
        Assert.StartsWith(field.TextLabel!.Text, "a long t");
        field.TextLabel.Rectangle.SizeDifference = new(200, 30);
        ui.Host.Step();
        Assert.Equal("a long text", field.TextLabel.Text);
        ui.Click(field);
        Strike(ui, "Home Right");
        field.Text = "\U0001F600b";
        ui.Host.Type("x");
        ui.Host.Step();
        Assert.Equal("x\U0001F600b", field.Text);
    }

    [Fact]
    public void Backspace_removes_a_letter_with_however_many_marks()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        field.Text = "ba" + new string('\u0301', 50);
        ui.Click(field);
        Strike(ui, "End Backspace");
        Assert.Equal("b", field.Text);
    }

    [Fact]
    public void Arrow_keys_go_where_they_point_when_the_Hebrew_start_of_a_line_is_out_of_view()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 60, 30);
        field.Text = "אב abcdefghijkl";
        ui.Click(field);
        Strike(ui, "End Left");
        ui.Host.Type("x");
        ui.Host.Step();
        Assert.Equal("אב abcdefghijkxl", field.Text);
    }

    /// <summary>Margins make a label's size negative while its panel is being opened.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_field_whose_label_has_no_room_keeps_its_text(bool multiline)
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        field.Multiline = multiline;
        field.TextLabel!.Rectangle.SizeDifference = new(-150, -20);
        field.Text = "set";
        ui.Click(field);
        Strike(ui, "Ctrl+End");
        ui.Host.Type("typed");
        ui.Host.Step();
        Assert.Equal("settyped", field.Text);
        Assert.Empty(ui.Host.Entries);
    }

    [Theory]
    [InlineData("word", "   ", TextAnchor.UpperRight, false)]
    [InlineData("many words", "               ", TextAnchor.UpperLeft, true)]
    // Once the digit is out of view, the quotation mark is a Chinese one, which is wider.
    [InlineData("5++", "\u2019中", TextAnchor.UpperLeft, false)]
    public void The_caret_stays_in_view(string text, string typed, TextAnchor anchor, bool multiline)
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 50, 60);
        (field.Multiline, field.TextLabel!.Anchor, field.Text) = (multiline, anchor, text);
        ui.Click(field);
        Strike(ui, "Ctrl+End");
        foreach (char c in typed)
        {
            ui.Host.Type(c.ToString());
            ui.Host.Step();
        }

        Rect? caret = CaretGraphic.FindCaret(field.TextLabel, field.VisibleSelection().Caret);
        Assert.InRange(caret!.Value.X, -2, 50);
    }

    /// <summary>As in the last case above, but the wider quotation mark moves the caret to a line that the field has no room for.</summary>
    [Fact]
    public void The_caret_stays_in_view_when_a_paragraph_takes_more_lines_without_its_start()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 50, 24);
        (field.Multiline, field.Text) = (true, "555 ++\u2019中");
        ui.Click(field);
        Strike(ui, "Ctrl+End");
        Assert.NotNull(CaretGraphic.FindCaret(field.TextLabel!, field.VisibleSelection().Caret));
    }

    [Fact]
    public void An_exception_in_a_label_override_is_logged_without_aborting_the_frame()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        var label = ui.Add<WrongLabel>(0, 0, 200, 30, field);
        field.TextLabel = label;
        ui.Click(field);
        label.IsWrong = true;
        ui.Host.Type("a");
        ui.Host.Step();
        ui.Canvas.SceneObject.Add<CanvasFitter>();
        ui.Host.Resize(500, 500);
        ui.Host.Step();
        Assert.NotEmpty(ui.Host.Entries);
        Assert.All(ui.Host.Entries, entry => Assert.Equal("NotSupportedException: wrong", entry.Text));
    }

    [Fact]
    public void The_pointer_places_the_caret_and_selects()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        field.Text = "中文中文 word";
        ui.Press(new(21, 285));
        ui.MoveTo(new(61, 285));
        ui.Release();
        ui.Host.Type("A");
        ui.Host.Step();
        Assert.Equal("中A文 word", field.Text);
        ui.Click(field, new(-20, 0));
        ui.Click(field, new(-20, 0));
        ui.Strike(Key.Delete);
        Assert.Equal("中A文 ", field.Text);
    }

    [Theory]
    [InlineData("👩‍👧a👍🏽🇩🇪🇫🇷")]
    [InlineData("ab אב 👩‍👧 גד")]
    public void A_caret_placed_by_a_click_never_splits_an_emoji(string text)
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        string[] parts = Parts(text);
        for (int x = 1; x < 200; x += 7)
        {
            field.Text = text;
            // Not a double-click.
            ui.Host.Step(seconds: 1);
            ui.Press(new(x, 285));
            ui.Release();
            ui.Host.Type("|");
            ui.Host.Step();
            Assert.Equal(parts, Parts(field.Text).Where(part => part != "|"));
        }

        static string[] Parts(string text) => [.. System.Globalization.StringInfo.ParseCombiningCharacters(text)
            .Select(start => System.Globalization.StringInfo.GetNextTextElement(text, start))];
    }

    [Fact]
    public void A_selection_in_both_directions_covers_exactly_its_characters()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        field.Text = "ab אבג 12 cd";
        ui.Click(field);
        Strike(ui, "End");
        CaretGraphic caret = field.SceneObject.GetBelow<CaretGraphic>()!;
        for (int selected = 1; selected <= field.Text.Length; selected++)
        {
            Strike(ui, "Shift+Left");
            float covered = 0;
            // The last quad is the caret.
            for (int i = 0; i < caret.Drawn.Vertices.Length - 4; i += 4)
                covered += caret.Drawn.Vertices[i + 1].Position.X - caret.Drawn.Vertices[i].Position.X;
            Assert.Equal(field.TextLabel!.Generator.Characters.TakeLast(selected).Sum(place => place.Width), covered, 0.1f);
        }
    }

    [Fact]
    public void Typing_part_of_an_emoji_leaves_the_caret_behind_the_whole()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        field.Text = "👧";
        ui.Click(field, new(95, 0));
        Strike(ui, "Home");
        ui.Host.Type("👩\u200D");
        ui.Strike(Key.Backspace);
        Assert.Equal("", field.Text);
    }

    [Fact]
    public void An_IME_composition_is_shown_before_it_is_committed()
    {
        using var ui = new UiScene();
        InputState input = Engine.Application.Module<InputState>.Current;
        var (field, events) = Add(ui, 200, 30);
        field.Text = "ab";
        ui.Click(field, new(90, 0));
        Rect end = input.TypingArea!.Value;
        Assert.InRange(end.X, 15, 30);
        Assert.InRange(end.Y, 270, 285);
        Strike(ui, "Left");
        Assert.InRange(input.TypingArea.Value.X, 5, end.X - 5);
        input.Compose("ni h", 4);
        ui.Strike(Key.Backspace);
        Assert.Equal(("ani hb", "ab"), (field.TextLabel!.Text, field.Text));
        input.Compose("", 0);
        ui.Host.Type("你好");
        ui.Host.Step();
        Assert.Equal(("a你好b", "a你好b"), (field.TextLabel.Text, Assert.Single(events)));
        field.SceneObject.Active = false;
        Assert.Null(input.TypingArea);
    }

    [Fact]
    public void The_game_knows_which_keys_go_to_a_text_field()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        ui.Click(field);
        ui.Host.Press(Key.W);
        ui.Host.Step();
        Assert.True(Keyboard.IsTyping);
        // The Enter that sends a line must not open the chat again.
        ui.Host.Press(Key.Enter);
        ui.Host.Step();
        Assert.True(Keyboard.IsTyping);
        ui.Host.Step();
        Assert.False(Keyboard.IsTyping);
    }

    [Fact]
    public void A_chat_field_that_takes_the_focus_back_gets_what_is_typed_after_Enter_in_a_slow_frame()
    {
        using var ui = new UiScene();
        var (field, events) = Add(ui, 200, 30);
        ui.Click(field);
        field.EditingEnded.Add(_ =>
        {
            if (!field.WasConfirmed)
                return;
            field.Text = "";
            field.Focus();
        });
        ui.Host.Type("hi");
        ui.Host.Press(Key.Enter);
        ui.Host.Type("you");
        ui.Host.Step();
        Assert.Equal(["hi", "ended hi", "you"], events);
        ui.Strike(Key.Escape);
        Assert.Equal(("you", false), (field.Text, field.IsEditing));
    }

    [Fact]
    public void The_player_writes_on_behind_what_the_game_has_added()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 50, 30);
        var button = ui.Add<Button>(0, 100, 100, 30);
        button.Clicked.Add(() =>
        {
            field.Text += "😀";
            field.Focus();
        });
        field.Changed.Add(text => field.Text = text.Replace("/r ", "/w Ann "));
        ui.Click(field);
        ui.Host.Type("/r ");
        ui.Host.Step();
        Assert.EndsWith("Ann ", field.TextLabel!.Text);
        ui.Host.Type("hello");
        ui.Strike(Key.Escape);
        // Goes on with the draft.
        ui.Strike(Key.Enter);
        ui.Host.Type(" all");
        ui.Host.Step();
        ui.Click(button);
        ui.Host.Type("you");
        ui.Host.Step();
        Assert.Equal("/w Ann hello all😀you", field.Text);
    }

    [Fact]
    public void A_dialog_that_opens_again_with_another_name_has_the_caret_behind_it()
    {
        using var ui = new UiScene();
        var (field, _) = Add(ui, 200, 30);
        field.Text = "Bob";
        field.Focus();
        Strike(ui, "Left Enter");
        field.Text = "Alexander";
        field.Focus();
        ui.Host.Type("!");
        ui.Host.Step();
        Assert.Equal("Alexander!", field.Text);
        field.SelectAll();
        ui.Host.Type("Ann");
        ui.Host.Step();
        Assert.Equal("Ann", field.Text);
    }

    [Fact]
    public void Text_typed_before_a_click_in_a_slow_frame_reaches_the_field_that_had_the_focus()
    {
        using var ui = new UiScene();
        var (first, events) = Add(ui, 200, 30);
        var button = ui.Add<Button>(0, 100, 100, 30);
        string sent = "";
        button.Clicked.Add(() => sent = first.Text);
        ui.Click(first);
        ui.Host.Type("name");
        ui.Host.MoveMouse(UiScene.Middle(button));
        ui.Host.PressMouse();
        ui.Host.ReleaseMouse();
        ui.Host.Step(frames: 3);
        Assert.Equal("name", sent);
        Assert.Equal(["name", "ended name"], events);
    }

    [Fact]
    public void The_field_that_the_end_of_another_one_chose_keeps_the_focus()
    {
        using var ui = new UiScene();
        var (first, _) = Add(ui, 100, 30);
        var (second, _) = Add(ui, 100, 30);
        second.SceneObject.Get<UiRectangle>()!.AnchoredPosition = new(0, -100);
        first.EditingEnded.Add(_ => first.Focus());
        ui.Click(first);
        ui.Click(second);
        ui.Host.Type("x");
        ui.Host.Step();
        Assert.Equal(("x", ""), (first.Text, second.Text));
    }

    private static (TextField Field, List<string> Events) Add(UiScene ui, float width, float height)
    {
        var field = ui.Add<TextField>(0, 0, width, height);
        field.TextLabel = ui.Add<Label>(0, 0, width, height, field);
        field.TextLabel.FontSize = 20;
        var events = new List<string>();
        field.Changed.Add(events.Add);
        field.EditingEnded.Add(text => events.Add("ended " + text));
        return (field, events);
    }

    private static void Strike(UiScene ui, string keys)
    {
        foreach (string stroke in keys.Split(' '))
        {
            string[] parts = stroke.Split('+');
            ui.Strike(KeyOf(parts[^1]), [.. parts[..^1].Select(KeyOf)]);
        }
    }

    private sealed class WrongLabel : Label
    {
        public bool IsWrong { get; set; }

        public override void MarkVerticesDirty()
        {
            if (IsWrong)
                throw new NotSupportedException("wrong");
            base.MarkVerticesDirty();
        }
    }

    private static Key KeyOf(string name) => name switch
    {
        "Ctrl" => Key.LeftCtrl,
        "Shift" => Key.LeftShift,
        "Left" => Key.LeftArrow,
        "Right" => Key.RightArrow,
        "Up" => Key.UpArrow,
        "Down" => Key.DownArrow,
        _ => Enum.Parse<Key>(name),
    };
}
