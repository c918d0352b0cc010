using Engine.Application;
using Engine.Input;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class PointerTests
{
    [Fact]
    public void Events_bubble_to_the_nearest_ancestor_with_a_handler()
    {
        using var ui = new UiScene();
        var outer = ui.Add<TextureImage>(0, 0, 200, 200).SceneObject.Add<Handler>();
        var inner = ui.Add<TextureImage>(0, 0, 100, 100, outer).SceneObject.Add<PressOnly>();
        ui.Add<Label>(0, 0, 50, 50, inner);
        Vector2 inside = new(20, 280), beside = new(150, 280);
        ui.Press(inside);
        Assert.Equal("pressed", inner.Taken());
        ui.Release();
        Assert.Equal(("released", "clicked 1"), (inner.Taken(), outer.Taken()));
        ui.Press(inside);
        ui.MoveTo(beside);
        ui.Release();
        Assert.Equal(("pressed released", "clicked 2"), (inner.Taken(), outer.Taken()));
        ui.Press(inside);
        ui.MoveTo(new(350, 100));
        ui.Release();
        Assert.Equal(("pressed released", ""), (inner.Taken(), outer.Taken()));
        ui.Host.MoveMouse(inside);
        ui.Host.PressMouse(1);
        ui.Host.Step();
        ui.Host.ReleaseMouse(1);
        ui.Host.Step();
        Assert.Equal("clicked 1", outer.Taken());
    }

    [Fact]
    public void The_topmost_rectangle_inside_all_clipping_is_hit()
    {
        using var ui = new UiScene();
        var camera = new SceneObject("camera").Add<Camera>();
        var far = new SceneObject("far").Add<Canvas>();
        far.Camera = camera;
        far.Order = 5;
        var behind = ui.Add<TextureImage>(0, 0, 400, 300, far);
        var low = ui.Add<TextureImage>(0, 0, 400, 200);
        var clip = ui.Add<ClipRectangle>(0, 0, 100, 100);
        var high = ui.Add<Empty>(0, 0, 400, 300, clip);
        ui.Add<TextureImage>(0, 0, 400, 300).TakesPointer = false;
        var turned = ui.Add<TextureImage>(300, 0, 10, 100);
        turned.Transform.LocalAngles = new(0, 0, -90);
        ui.Host.Step();

        Assert.Equal([high.SceneObject, low.SceneObject, behind.SceneObject], Hits(50, 250));
        Assert.Equal([low.SceneObject, behind.SceneObject], Hits(150, 250));
        Assert.Equal([behind.SceneObject], Hits(150, 50));
        Assert.Equal(turned.SceneObject, Hits(210, 295)[0]);
        low.SceneObject.Active = false;
        behind.SceneObject.Layer = Layers.Number("UIHide");
        Assert.Empty(Hits(150, 250));
        camera.Shows = LayerSet.Of("UIHide");
        Assert.Equal(behind.SceneObject, Assert.Single(Hits(150, 250)));
        ui.MoveTo(new(150, 250));
        Assert.True(Pointer.IsOverUi);
        behind.TakesPointer = false;
        Assert.False(Pointer.IsOverUi);

        static List<SceneObject> Hits(float x, float y)
        {
            var hits = new List<SceneObject>();
            Pointer.CastAll(new PointerEvent { Position = new(x, y) }, hits);
            return hits;
        }
    }

    [Fact]
    public void The_canvas_drawn_last_is_hit_first()
    {
        using var ui = new UiScene(40, 30, drawing: true);
        var below = new SceneObject("below").Add<Camera>();
        var above = new SceneObject("above").Add<Camera>();
        above.ClearsColor = false;
        SceneObject near = Cover(above, 10, new(1, 0, 0)), far = Cover(above, 50, new(0, 1, 0)), other = Cover(below, 10, new(0, 0, 1));
        ui.Host.Step();
        var hits = new List<SceneObject>();
        Pointer.CastAll(new PointerEvent { Position = new(20, 15) }, hits);
        Assert.Equal([near, far, other], hits);
        Assert.Equal(new Color(1, 0, 0), ui.Host.Picture().Sample(0.5f, 0.5f));

        SceneObject Cover(Camera camera, float distance, Color color)
        {
            var canvas = new SceneObject("canvas").Add<Canvas>();
            (canvas.Camera, canvas.Distance) = (camera, distance);
            var image = ui.Add<TextureImage>(0, 0, 40, 30, canvas);
            image.Color = color;
            return image.SceneObject;
        }
    }

    [Fact]
    public void Run_calls_all_handlers_of_one_object_only()
    {
        using var ui = new UiScene();
        var outer = ui.Add<TextureImage>(0, 0, 200, 200).SceneObject.Add<Handler>();
        var second = outer.SceneObject.Add<Handler>();
        var inner = ui.Add<TextureImage>(0, 0, 100, 100, outer);
        var e = new PointerEvent { ClickCount = 7 };
        Assert.False(Pointer.Run<IPointerClick>(inner.SceneObject, e, (handler, e) => handler.PointerClicked(e)));
        Assert.True(Pointer.Run<IPointerClick>(outer.SceneObject, e, (handler, e) => handler.PointerClicked(e)));
        Assert.Equal(("clicked 7", "clicked 7"), (outer.Taken(), second.Taken()));
    }

    [Fact]
    public void A_scroll_view_takes_over_a_press_once_it_becomes_a_drag()
    {
        using var ui = new UiScene();
        var (scroll, content) = AddScroll(ui);
        var handler = ui.Add<TextureImage>(0, 0, 100, 30, content).SceneObject.Add<Handler>();
        var press = handler.SceneObject.Add<PressOnly>();
        var moves = new List<Vector2>();
        scroll.Changed.Add(moves.Add);
        ui.Host.Step();
        Vector2 start = UiScene.Middle(handler);
        ui.Press(start);
        ui.MoveTo(start + new Vector2(0, 9));
        Assert.Equal((0f, "pressed"), (content.AnchoredPosition.Y, press.Taken()));
        ui.MoveTo(start + new Vector2(0, 30));
        Assert.Equal((30f, "released"), (content.AnchoredPosition.Y, press.Taken()));
        Assert.Equal(0.85f, Assert.Single(moves).Y, 0.001f);
        ui.Host.Step(frames: 30);
        ui.Release();
        Assert.Equal(("", 1), (handler.Taken(), moves.Count));

        scroll.Changed.Add(_ => content.SizeDifference += new Vector2(0, 100));
        ui.Press(start);
        ui.MoveTo(start + new Vector2(0, 20));
        Assert.Equal(50f, content.AnchoredPosition.Y);
        ui.MoveTo(start + new Vector2(0, 25));
        Assert.Equal(55f, content.AnchoredPosition.Y);
    }

    [Fact]
    public void A_scroll_view_stays_with_the_finger_that_is_left()
    {
        using var ui = new UiScene();
        var (scroll, content) = AddScroll(ui);
        Vector2 start = UiScene.Middle(scroll);
        Touch(1, start, TouchPhase.Began);
        Touch(2, start, TouchPhase.Began);
        Touch(1, start - new Vector2(0, 20), TouchPhase.Moved);
        Touch(2, start - new Vector2(0, 20), TouchPhase.Moved);
        Touch(1, start - new Vector2(0, 20), TouchPhase.Ended);
        float pulled = content.AnchoredPosition.Y;
        ui.Host.Step(frames: 60);
        Assert.Equal(pulled, content.AnchoredPosition.Y);
        Touch(2, start - new Vector2(0, 20), TouchPhase.Ended);
        ui.Host.Step(frames: 120);
        Assert.Equal(0, content.AnchoredPosition.Y, 0.001f);

        void Touch(int finger, Vector2 place, TouchPhase phase)
        {
            ui.Host.SetTouch(new() { Finger = finger, Position = place, Phase = phase });
            ui.Host.Step();
        }
    }

    [Fact]
    public void Scroll_views_overshoot_spring_back_and_follow_the_wheel()
    {
        using var ui = new UiScene();
        var (scroll, content) = AddScroll(ui);
        Vector2 start = UiScene.Middle(scroll);
        ui.Press(start);
        ui.MoveTo(start - new Vector2(0, 40));
        Assert.InRange(content.AnchoredPosition.Y, -39, -5);
        ui.Release();
        ui.Host.Step(frames: 120);
        Assert.Equal(0, content.AnchoredPosition.Y, 0.001f);

        Turn(-1);
        Assert.Equal(60f, content.AnchoredPosition.Y, 0.01f);
        scroll.Position = default;
        Assert.Equal(200f, content.AnchoredPosition.Y, 0.01f);
        Assert.Equal(Vector2.Zero, scroll.Position);
        Turn(-5);
        Assert.Equal(200f, content.AnchoredPosition.Y, 0.01f);
        content.SizeDifference = new(100, 40);
        ui.Host.Step(frames: 120);
        Assert.Equal(0, content.AnchoredPosition.Y, 0.01f);
        content.SizeDifference = new(100, 300);
        scroll.Position = default;
        scroll.Overshoot = false;
        ui.Press(start);
        ui.MoveTo(start + new Vector2(0, 40));
        Assert.Equal(200f, content.AnchoredPosition.Y, 0.01f);

        void Turn(float by)
        {
            Engine.Application.Module<InputState>.Current.TurnWheel(new(0, by));
            ui.Host.Step(frames: 120);
        }
    }

    [Fact]
    public void Clicks_and_drags_within_one_slow_frame_all_count()
    {
        using var ui = new UiScene();
        var button = ui.Add<Button>(0, 0, 100, 20);
        var slider = ui.Add<Slider>(0, 50, 100, 20);
        int clicks = 0;
        button.Clicked.Add(() => clicks++);
        for (int i = 0; i < 3; i++)
        {
            Press(button);
            ui.Host.ReleaseMouse();
        }

        Press(slider);
        ui.Host.MoveMouse(UiScene.Middle(slider) + new Vector2(25, 5));
        ui.Host.Step(frames: 10);
        Assert.Equal(3, clicks);
        Assert.Equal(0.75f, slider.Value, 0.01f);

        void Press(Control target)
        {
            ui.Host.MoveMouse(UiScene.Middle(target));
            ui.Host.PressMouse();
        }
    }

    [Fact]
    public void A_slider_and_a_scroll_view_in_a_flat_panel_follow_the_pointer()
    {
        using var ui = new UiScene();
        var panel = ui.Add<UiRectangle>(0, 0, 400, 300);
        panel.Transform.LocalScale = new(1, 1, 0);
        var slider = ui.Add<Slider>(0, 200, 100, 20, panel);
        ui.Press(new(20, 90));
        ui.MoveTo(new(75, 90));
        ui.Release();
        Assert.Equal(0.75f, slider.Value, 0.01f);

        var (scroll, content) = AddScroll(ui);
        scroll.Transform.SetParent(panel.Transform, keepWorld: false);
        Vector2 start = UiScene.Middle(scroll);
        ui.Press(start);
        ui.MoveTo(start + new Vector2(0, 30));
        Assert.Equal(30f, content.AnchoredPosition.Y, 0.01f);
        Assert.Equal(0.85f, scroll.Position.Y, 0.001f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void Losing_the_focus_while_a_button_is_down_is_no_click(int button)
    {
        using var ui = new UiScene();
        var handler = ui.Add<TextureImage>(0, 0, 100, 100).SceneObject.Add<Handler>();
        var press = handler.SceneObject.Add<PressOnly>();
        ui.Host.MoveMouse(UiScene.Middle(handler));
        ui.Host.PressMouse(button);
        ui.Host.SetFocus(false);
        ui.Host.Step(frames: 3);
        Assert.Equal(("", "pressed released"), (handler.Taken(), press.Taken()));
    }

    [Theory]
    [InlineData(50)]
    [InlineData(150)]
    public void The_wheel_turns_the_page_once_the_list_in_it_can_go_no_further(float length)
    {
        using var ui = new UiScene();
        var (scroll, page) = AddScroll(ui);
        var (_, list) = AddScroll(ui, length, page);
        ui.Host.Step();
        ui.MoveTo(UiScene.Middle(scroll));
        for (int i = 0; i < 4; i++)
        {
            Module<InputState>.Current.TurnWheel(new(0, -1));
            ui.Host.Step(frames: 60);
        }

        Assert.Equal(Math.Max(0, length - 100), list.AnchoredPosition.Y, 0.5f);
        Assert.InRange(page.AnchoredPosition.Y, 50, 200);
    }

    [Theory]
    [InlineData(300, 0, 60)]
    [InlineData(50, -60, 0)]
    public void The_wheel_over_a_row_of_pictures_scrolls_the_page_if_that_can_scroll(float length, float rowMoves, float pageMoves)
    {
        using var ui = new UiScene();
        var (scroll, page) = AddScroll(ui, length);
        var (row, pictures) = AddScroll(ui, 100, page);
        (row.Horizontal, row.Vertical, pictures.SizeDifference) = (true, false, new(300, 100));
        ui.Host.Step();
        ui.MoveTo(UiScene.Middle(scroll));
        // Touchpads report a little movement on the other axis, too.
        Module<InputState>.Current.TurnWheel(new(-0.1f, -1));
        ui.Host.Step(frames: 60);
        Assert.Equal((rowMoves, pageMoves), (MathF.Round(pictures.AnchoredPosition.X), MathF.Round(page.AnchoredPosition.Y)));
    }

    [Fact]
    public void Only_a_sideways_wheel_turns_a_pager_from_a_list_at_its_end()
    {
        using var ui = new UiScene();
        var (pager, pages) = AddScroll(ui);
        (pager.Horizontal, pager.Vertical, pages.SizeDifference) = (true, false, new(300, 100));
        AddScroll(ui, 50, pages);
        ui.Host.Step();
        ui.MoveTo(UiScene.Middle(pager));
        Module<InputState>.Current.TurnWheel(new(-0.1f, -1));
        ui.Host.Step(frames: 60);
        Assert.Equal(0, pages.AnchoredPosition.X);
        Module<InputState>.Current.TurnWheel(new(1, -0.1f));
        ui.Host.Step(frames: 60);
        Assert.Equal(-60, pages.AnchoredPosition.X, 0.5f);
    }

    [Fact]
    public void A_drag_on_a_list_without_anything_to_scroll_moves_the_page_around_it()
    {
        using var ui = new UiScene();
        var (scroll, page) = AddScroll(ui);
        AddScroll(ui, 50, page);
        ui.Host.Step();
        Vector2 start = UiScene.Middle(scroll);
        ui.Press(start);
        ui.MoveTo(start + new Vector2(0, 40));
        Assert.Equal(40, page.AnchoredPosition.Y);
    }

    [Fact]
    public void A_drag_on_a_short_list_is_no_click()
    {
        using var ui = new UiScene();
        var (scroll, _) = AddScroll(ui, 50);
        var handler = scroll.SceneObject.Add<Handler>();
        ui.Host.Step();
        Vector2 start = UiScene.Middle(scroll);
        ui.Press(start);
        ui.MoveTo(start + new Vector2(0, 40));
        ui.Release();
        Assert.Equal("", handler.Taken());
    }

    [Fact]
    public void A_list_scrolls_to_a_row_that_was_just_added()
    {
        using var ui = new UiScene();
        var (scroll, list) = AddScroll(ui);
        list.SceneObject.Add<ColumnLayout>();
        list.SceneObject.Add<FitContent>().Height = true;
        for (int rows = 1; rows < 5; rows++)
        {
            ui.Add<UiRectangle>(0, 0, 100, 60, list);
            scroll.Position = Vector2.Zero;
            ui.Host.Step();
            Assert.Equal(Math.Max(0, rows * 60 - 100), list.AnchoredPosition.Y);
        }

        scroll.SceneObject.Active = false;
        ui.Add<UiRectangle>(0, 0, 100, 60, list);
        scroll.Position = Vector2.Zero;
        scroll.SceneObject.Active = true;
        ui.Host.Step();
        Assert.Equal(200, list.AnchoredPosition.Y);

        scroll.SceneObject.Get<UiRectangle>()!.Pivot = new(0.5f);
        scroll.Transform.LocalScale = Vector3.Zero;
        scroll.Position = Vector2.UnitY;
        Vector2 meanwhile = list.AnchoredPosition;
        ui.Host.Step();
        Assert.Equal(meanwhile, list.AnchoredPosition);
        scroll.Transform.LocalScale = Vector3.One;
        ui.Host.Step();
        Assert.Equal(0, list.AnchoredPosition.Y);

        scroll.SceneObject.Active = false;
        scroll.Position = Vector2.Zero;
        list.AnchoredPosition = new(0, 60);
        scroll.SceneObject.Active = true;
        ui.Host.Step();
        Assert.Equal(60, list.AnchoredPosition.Y);

        // A list that only fills the rows in sight must hear of it, also when its window opens for the first time.
        (scroll, list) = AddScroll(ui);
        float filled = 0;
        scroll.Changed.Add(_ => filled = list.AnchoredPosition.Y);
        scroll.Transform.LocalScale = Vector3.Zero;
        scroll.Position = Vector2.Zero;
        ui.Host.Step();
        scroll.Transform.LocalScale = Vector3.One;
        ui.Host.Step();
        Assert.Equal((200, 200), (list.AnchoredPosition.Y, filled));
        // Or when it was scrolled back while its window was closed.
        scroll.SceneObject.Active = false;
        scroll.Position = Vector2.UnitY;
        scroll.SceneObject.Active = true;
        ui.Host.Step();
        Assert.Equal((0, 0), (list.AnchoredPosition.Y, filled));
        // But not when it opens where it was: a hint that vanishes with the first scrolling would never be seen.
        scroll.SceneObject.Get<UiRectangle>()!.Pivot = new(0.5f);
        ui.Host.Step();
        filled = -1;
        scroll.Transform.LocalScale = Vector3.Zero;
        scroll.Position = Vector2.UnitY;
        scroll.Transform.LocalScale = Vector3.One;
        ui.Host.Step();
        Assert.Equal((0, -1), (list.AnchoredPosition.Y, filled));
    }

    private static (ScrollView Scroll, UiRectangle Content) AddScroll(UiScene ui, float length = 300, Component? parent = null)
    {
        var view = ui.Add<TextureImage>(0, 0, 100, 100, parent);
        var scroll = view.SceneObject.Add<ScrollView>();
        scroll.Horizontal = false;
        scroll.Content = ui.Add<UiRectangle>(0, 0, 100, length, view);
        return (scroll, scroll.Content);
    }

    private abstract class Noting : StageBehaviour
    {
        private readonly List<string> calls = [];

        protected void Note(string call) => calls.Add(call);

        public string Taken()
        {
            string taken = string.Join(" ", calls);
            calls.Clear();
            return taken;
        }
    }

    private sealed class Handler : Noting, IPointerClick
    {
        public void PointerClicked(PointerEvent e) => Note($"clicked {e.ClickCount}");
    }

    private sealed class PressOnly : Noting, IPointerPress
    {
        public void PointerPressed(PointerEvent e) => Note("pressed");
        public void PointerReleased(PointerEvent e) => Note("released");
    }

    private sealed class Empty : UiGraphic
    {
        protected override void BuildMesh(VertexBuffer buffer) { }
    }
}
