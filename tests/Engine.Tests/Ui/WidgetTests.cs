using Engine.Input;
using Engine.Scene;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class WidgetTests
{
    [Fact]
    public void A_button_responds_to_clicks_only_while_interactable()
    {
        using var ui = new UiScene();
        var button = ui.Add<Button>(0, 0, 50, 20);
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        ui.Press(UiScene.Middle(button));
        Assert.Equal(button.PressedColor, button.Target!.Drawn.Tint);
        ui.Release();
        // Enter opens the chat in many games, and must not click again.
        ui.Strike(Key.Enter);
        Assert.Equal((1, button.NormalColor), (clicks, button.Target.Drawn.Tint));
        button.Interactable = false;
        Assert.Equal((false, button.DisabledColor), (button.CanInteract(), button.Target.Drawn.Tint));
        ui.Click(button);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void A_button_without_any_graphic_gives_a_warning()
    {
        using var ui = new UiScene();
        new SceneObject("Play", ui.Canvas.Transform).Add<Button>();
        new SceneObject("Text", new SceneObject("Quit", ui.Canvas.Transform).Add<Button>().Transform).Add<Label>();
        ui.Host.Step(frames: 3);
        Assert.Contains("\"Play\"", Assert.Single(ui.Host.Entries).Text);
    }

    [Fact]
    public void One_toggle_of_a_set_is_on()
    {
        using var ui = new UiScene();
        var set = new SceneObject("set").Add<ToggleSet>();
        var events = new List<string>();
        Toggle[] toggles = [.. Enumerable.Range(0, 3).Select(i =>
        {
            var toggle = ui.Add<Toggle>(i * 30, 0, 20, 20);
            toggle.Mark = ui.Add<TextureImage>(5, 5, 10, 10, toggle);
            toggle.Set = set;
            toggle.Changed.Add(on => events.Add($"{i} {(on ? "on" : "off")}"));
            return toggle;
        })];
        Assert.Equal("", Events());
        ui.Click(toggles[0]);
        ui.Click(toggles[1]);
        Assert.Equal("0 on, 0 off, 1 on", Events());
        Assert.Equal([0, 1, 0], toggles.Select(toggle => toggle.Mark!.DrawnAlpha));
        ui.Click(toggles[1]);
        toggles[1].IsOn = false;
        toggles[1].IsOn = true;
        Assert.Equal("", Events());
        toggles[2].SetSilently(true);
        Assert.Equal(("", "False False True"), (Events(), string.Join(" ", toggles.Select(toggle => toggle.IsOn))));
        set.AllowNone = true;
        ui.Click(toggles[2]);
        Assert.Equal("2 off", Events());
        toggles[0].SetSilently(true);
        set.Notify(toggles[1]);
        Assert.Equal("0 off", Events());

        toggles[2].IsOn = true;
        toggles[2].SceneObject.Active = false;
        toggles[0].IsOn = true;
        toggles[2].SceneObject.Active = true;
        Assert.Equal("2 on, 2 off, 0 on", Events());

        string Events()
        {
            string taken = string.Join(", ", events);
            events.Clear();
            return taken;
        }
    }

    [Fact]
    public void Sliders_follow_the_pointer_between_their_ends()
    {
        using var ui = new UiScene();
        var slider = ui.Add<Slider>(0, 0, 100, 20);
        (slider.Min, slider.Max) = (10, 20);
        slider.Handle = ui.Add<TextureImage>(0, 0, 10, 20, slider).Rectangle;
        slider.Handle.Pivot = new(0.5f, 1);
        slider.Handle.AnchoredPosition = default;
        var values = new List<float>();
        slider.Changed.Add(values.Add);
        ui.Press(new(52, 290));
        ui.MoveTo(new(72, 290));
        ui.MoveTo(new(72, 200));
        ui.MoveTo(new(500, 290));
        ui.Release();
        Assert.Equal([15.2f, 17.2f, 20], values.Select(value => MathF.Round(value, 3)));
        Assert.Equal((1, 100f), (slider.Position, slider.Handle.Transform.LocalPosition.X));
        ui.Press(new(98, 290));
        ui.MoveTo(new(48, 290));
        Assert.Equal(15f, slider.Value, 0.001f);
        slider.SetSilently(12);
        slider.Value = 12;
        Assert.Equal((0.2f, 4), (slider.Position, values.Count));
        slider.Position = 0.5f;
        Assert.Equal((15, 5), (slider.Value, values.Count));
    }

    [Fact]
    public void Drop_downs_open_a_list_to_choose_from()
    {
        using var ui = new UiScene();
        ui.Canvas.SceneObject.Add<ColumnLayout>();
        var drop = ui.Add<DropDown>(0, 0, 100, 20);
        drop.Caption = ui.Add<Label>(5, 0, 90, 20, drop);
        drop.Options.AddRange(["one", "two, which is too long for its row", "three"]);
        drop.Refresh();
        Assert.Equal("one", drop.Caption.Text);
        var choices = new List<int>();
        drop.Changed.Add(choices.Add);
        ui.Click(drop);
        Assert.All(ui.Canvas.SceneObject.GetAllBelow<Label>(), label => Assert.Single(label.Generator.Lines));
        ui.Click(drop, new(0, -60));
        Assert.Equal(("three", 2), (drop.Caption.Text, Assert.Single(choices)));
        ui.Click(drop);
        ui.Click(drop, new(200, 0));
        ui.Click(drop, new(0, -40));
        Assert.Equal(2, drop.Index);
        drop.Index = 2;
        drop.Options.Clear();
        drop.Refresh();
        Assert.Equal((0, "", 1), (drop.Index, drop.Caption.Text, choices.Count));
        drop.Options.Add("four");
        drop.Transform.LocalScale = new(0.5f);
        ui.Click(drop);
        Assert.Equal(drop.Caption.FontSize / 2, ui.Canvas.SceneObject.GetAllBelow<Label>()[^1].FontSize);
    }

    [Fact]
    public void Debug_panels_are_called_for_events_and_to_draw()
    {
        using var ui = new UiScene(drawing: true);
        var panel = new SceneObject("panel").Add<Panel>();
        ui.Press(new(50, 300 - 45));
        Assert.Equal("MouseDown Draw", panel.Taken());
        ui.Release();
        Assert.Equal("MouseUp clicked Draw", panel.Taken());
        ui.Press(new(50, 300 - 75));
        ui.Release();
        Assert.Equal("MouseDown Draw MouseUp off Draw", panel.Taken());
        ui.Press(new(50, 300 - 45));
        ui.MoveTo(new(50, 10));
        ui.Release();
        Assert.DoesNotContain("clicked", panel.Taken());
        Assert.NotEqual(Color.Black, ui.Host.Picture().Sample(0.2f, 1 - 45 / 300f));
        Assert.Equal(Color.Black, ui.Host.Picture().Sample(0.5f, 1 - 12 / 300f));
        Assert.Empty(ui.Host.Entries);
    }

    private sealed class Panel : Recorder, IDebugPanel
    {
        private bool isOn = true;

        protected override void OnCreated() { }
        protected override void OnEnabled() { }
        protected override void OnStarted() { }
        protected override void OnFrame() { }
        protected override void OnLateFrame() { }

        public void DrawDebug()
        {
            Calls.Add(DebugUi.Event!.Kind.ToString());
            DebugUi.Begin(new(10, 10, 200, 200));
            DebugUi.Begin(new(0, 20, 100, 100));
            if (DebugUi.Button("press", height: 30))
                Calls.Add("clicked");
            if (DebugUi.Toggle(isOn, "switch", height: 30) != isOn)
                Calls.Add((isOn = !isOn) ? "on" : "off");
            DebugUi.End();
            DebugUi.Label("text", new DebugStyle());
            DebugUi.End();
        }
    }
}
