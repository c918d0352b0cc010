/*
 * Runs the launch scene in a headless window and checks dialogs and title as a player would meet
 * them. Open starts the host, registers the desktop's native classes and waits for the Launcher;
 * each test then shows something, steps the host so that the layout settles, and measures or
 * clicks. The last test needs no host and compares the translations in texts.json with the English
 * ones.
 */
using System.Text.Json;
using Desktop.Native;
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Desktop.Tests;

public sealed class FirstSceneTests
{
    /// <summary>
    /// One landscape and one portrait window, since the layout has to fit both.
    /// </summary>
    [Theory]
    [InlineData(1280, 720)]
    [InlineData(720, 1280)]
    public void A_dialog_fits_the_window_and_its_buttons_work(int width, int height)
    {
        using HeadlessHost host = Open(width, height);
        var pressed = new List<string>();
        string longText = string.Join(" ", Enumerable.Repeat("word", 60));
        // A click closes the dialog, so it is shown again for each button. The list must end up
        // with each button's own callback, once and in order.
        foreach (string wanted in new[] { "l", "m", "r" })
        {
            SDKtoLua.ShowThreeBtnDialog(longText, "title", "l", "m", "r", () => pressed.Add("l"), () => pressed.Add("m"), () => pressed.Add("r"));
            host.Step();
            UpdateDialogController dialog = UpdateDialogController.Instance!;
            // Checks every visible part, not just the frame, with a tolerance of one pixel for
            // rounding.
            foreach (UiGraphic part in dialog.SceneObject.GetAllBelow<UiGraphic>())
                Assert.All(Screens.Corners(part), corner =>
                    Assert.True(corner is { X: >= -1, Y: >= -1 } && corner.X <= width + 1
                        && corner.Y <= height + 1, $"{part.Name} is outside the window: {corner}"));
            host.Click(wanted);
            Assert.False(dialog.SceneObject.Active);
        }

        Assert.Equal(["l", "m", "r"], pressed);
        Assert.DoesNotContain(host.Entries, entry => entry.Kind is LogKind.Error or LogKind.Exception or LogKind.Warning);
    }

    [Fact]
    public void A_message_too_long_for_the_window_scrolls_above_the_button()
    {
        using HeadlessHost host = Open(1280, 720);
        bool isPressed = false;
        SDKtoLua.ShowSingleBtnDialog(string.Join(" ", Enumerable.Repeat("word", 2000)), "title", "on", () => isPressed = true);
        host.Step(frames: 2);
        UpdateDialogController dialog = UpdateDialogController.Instance!;
        ScrollView view = dialog.SceneObject.GetBelow<ScrollView>()!;
        // The text of 2,000 words reaches below the lower edge, where y is 0. Without this, the
        // scrolling below would prove nothing.
        Assert.True(Screens.Corners(dialog.m_MessageLab!).Min(corner => corner.Y) < 0);
        // The zero position is the end of the text, so the label's last line must now be inside
        // the window.
        view.Position = default;
        host.Step(frames: 2);
        Assert.InRange(Screens.Corners(dialog.m_MessageLab!).Min(corner => corner.Y), 0, 720);
        host.Click("on");
        Assert.True(isPressed);
    }

    /// <summary>
    /// A short name and a long one with a tag in it, which has to remain in the text as it is.
    /// </summary>
    [Theory]
    [InlineData("Fen")]
    [InlineData("The Legend of the <b> Northern Outpost")]
    public void The_loading_screen_shows_the_name_of_the_game_in_full(string name)
    {
        using HeadlessHost host = Open(720, 1280, name);
        host.Step(frames: 2);
        GameTitle title = SceneObject.FindFirst<GameTitle>()!;
        Label label = title.SceneObject.Get<Label>()!;
        Assert.Equal(name, label.Text);
        // The preferred width lacks the extra letter spacing. A name of n letters has n - 1 gaps,
        // so "Fen" adds two. The lower bound of 1 rules out a label that has no width yet.
        float width = label.PreferredWidth + (name.Length - 1) * title.SceneObject.Get<TextSpacing>()!.Spacing;
        Assert.InRange(width, 1, label.Rectangle.Rect.Width);
    }

    [Fact]
    public void Every_language_has_every_string_with_the_same_placeholders()
    {
        string file = File.ReadAllText(AppContext.BaseDirectory + "/resources/launch/texts.json");
        Dictionary<string, Dictionary<string, string>> table = JsonSerializer.Deserialize<Dictionary<string, Dictionary<string, string>>>(file)!;
        // Each language except None needs its own entry in the English table.
        Assert.Empty(Enum.GetNames<SystemLangType>().Except(["None", .. table["en"].Keys]));
        foreach (Dictionary<string, string> texts in table.Values)
        {
            Assert.Equal(table["en"].Keys, texts.Keys);
            // Placeholders formats the text with the control characters 1 to 5 and sorts those
            // that appear, so "{1} of {0}" equals "{0}: {1}". Word order may differ between
            // languages, but a missing or repeated placeholder fails, and an index above 4 throws.
            foreach (var (key, text) in texts)
                Assert.Equal(Placeholders(table["en"][key]), Placeholders(text));
        }

        // Returns the format placeholders that a string uses.
        static string Placeholders(string text) =>
            string.Concat(string.Format(text, "\u0001", "\u0002", "\u0003", "\u0004", "\u0005").Where(letter => letter is > '\0' and < '\u0006').Order());
    }

    private static HeadlessHost Open(int width, int height, string name = "Quon")
    {
        var host = new HeadlessHost(new HostSettings
        {
            Program = AppContext.BaseDirectory,
            Width = width,
            Height = height,
            ProductName = name,
            Values = new Dictionary<string, string> { ["Sdk.InitCode"] = "none" },
        });
        // Must precede the scene, which may call native classes as soon as it opens.
        NativeClasses.Register();
        FirstScene.Open();
        // The launcher appears only after some frames. The caller owns the returned host and has
        // to dispose it.
        host.WaitUntil(() => Launcher.Instance != null);
        return host;
    }
}
