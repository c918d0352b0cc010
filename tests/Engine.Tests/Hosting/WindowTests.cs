using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using SDL;

namespace Engine.Tests.Hosting;

public sealed class WindowTests : IDisposable
{
    private const int Width = 320, Height = 240;

    private readonly string folder = Directory.CreateTempSubdirectory("quon-window-").FullName;

    private HostSettings Settings => new() { Width = Width, Height = Height, Persistent = folder, Temporary = folder, Streaming = folder };

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void A_window_renders_the_same_frame_as_a_headless_host()
    {
        Color32[] unseen;
        using (var host = new HeadlessHost(Settings, drawing: true))
        {
            FillScene();
            host.Step();
            unseen = host.Picture().Read();
        }

        string shot = folder + "/shot.png";
        using (new VirtualDisplay())
            Assert.Equal(0, new WindowHost(Settings, "Test") { Shot = shot, ShotAfterFrames = 3 }.Run(FillScene));
        using (new HeadlessHost())
            Assert.Equal(unseen, Texture.Decode(File.ReadAllBytes(shot))!.Read());
        Assert.True(unseen.Distinct().Count() > 50);
    }

    [Theory]
    [InlineData(320, 240, 640, 480)]
    [InlineData(500, 400, 675, 540)]
    public void The_window_is_scaled_for_the_display_and_leaves_room_for_its_title_bar(int width, int height, int expectedWidth, int expectedHeight)
    {
        using var display = new VirtualDisplay();
        SDL3.SDL_SetHint(SDL3.SDL_HINT_VIDEO_X11_SCALING_FACTOR, "2");
        try
        {
            Int2 size = default;
            var host = new WindowHost(Settings with { Width = width, Height = height }, "Test") { FitsDisplay = true, ShotAfterFrames = 1 };
            Assert.Equal(0, host.Run(() => size = new(Screen.Width, Screen.Height)));
            Assert.Equal(new Int2(expectedWidth, expectedHeight), size);
        }
        finally
        {
            SDL3.SDL_ResetHint(SDL3.SDL_HINT_VIDEO_X11_SCALING_FACTOR);
        }
    }

    [Fact]
    public async Task A_failed_start_shows_a_message_box()
    {
        using var display = new VirtualDisplay();
        File.WriteAllText(folder + "/file", "");
        var host = new WindowHost(Settings with { Persistent = folder + "/file/data" }, "Test") { ShowsErrors = true };
        // xdotool can't search for the box, but its button covers this point.
        string uncovered = display.Do("mousemove", "400", "227", "getmouselocation");
        bool wasShown = false, isOver = false;
        Task closing = Task.Run(() =>
        {
            while (!Volatile.Read(ref isOver))
            {
                try
                {
                    if (display.Do("getmouselocation") == uncovered)
                        continue;
                    wasShown = true;
                    display.Do("click", "1");
                }
                catch (InvalidOperationException)
                {
                    // The window below the mouse has just closed. Without this task, the box would stay open forever.
                }
            }
        });
        Assert.Equal(1, host.Run(FillScene));
        Volatile.Write(ref isOver, true);
        await closing;
        Assert.True(wasShown);
    }

    [Fact]
    public void The_window_belongs_to_the_application_identifier()
    {
        using var display = new VirtualDisplay();
        var host = new WindowHost(Settings with { Identifier = "com.example.test" }, "Test") { ShotAfterFrames = 1 };
        Assert.Equal(0, host.Run(() => display.Do("search", "--class", "^com.example.test$")));
    }

    [Fact]
    public void HurriesWhile_runs_extra_frames_but_quits_on_a_rendered_one()
    {
        using var display = new VirtualDisplay();
        int frames = 0, drawn = 0;
        var host = new WindowHost(Settings, "Test") { HurriesWhile = () => ++frames > 0 };
        host.EndsWhen = () =>
        {
            Assert.False(Module<GraphicsState>.Current.IsScreenHidden);
            return frames > ++drawn || drawn == 1200;
        };
        Assert.Equal(0, host.Run(FillScene));
        Assert.True(frames > drawn);
    }

    [Fact]
    public void Keyboard_text_mouse_and_touch_events_reach_the_game()
    {
        using var display = new VirtualDisplay();
        Listener listener = null!;
        new WindowHost(Settings, "Test") { ShotAfterFrames = 1200 }.Run(() =>
        {
            listener = new SceneObject("listener").Add<Listener>();
            // The first finger is the mouse.
            Put(finger: 1201);
            Put(finger: 1202);
            Task.Run(() =>
            {
                display.Do("search", "--sync", "--name", "Test", "windowfocus", "--sync");
                display.Do("key", "a", "95", "96");
                display.Do("search", "--name", "Test", "mousemove", "--window", "%1", "100", "40", "mousedown", "1");
                // A click within one frame has one position. The finger, the key and the button have been seen now.
                SpinWait.SpinUntil(() => listener.Seen.Count == 3, TimeSpan.FromSeconds(10));
                display.Do("search", "--name", "Test", "mousemove", "--window", "%1", "130", "50");
                display.Do("mouseup", "1", "click", "4", "key", "Escape");
            });
        });
        Assert.Equal("aé你", listener.Typed);
        Assert.Contains("finger 1", listener.Seen);
        Assert.Contains("pressed A", listener.Seen);
        Assert.Contains("down 100 200", listener.Seen);
        Assert.Contains("up 130 190", listener.Seen);
        Assert.Contains("wheel 1", listener.Seen);
        Assert.True(listener.Seen.IndexOf("wheel 1") < listener.Seen.IndexOf("pressed Escape"));

        static unsafe void Put(uint finger)
        {
            SDL_Event e = default;
            (e.tfinger.type, e.tfinger.fingerID) = (SDL_EventType.SDL_EVENT_FINGER_DOWN, (SDL_FingerID)finger);
            SDL3.SDL_PushEvent(&e);
        }
    }

    [Theory]
    [InlineData("fr", "24", Key.A)]
    [InlineData("us(dvorak)", "31", Key.C)]
    [InlineData("ru", "55", Key.V)]
    public void Shortcuts_follow_the_keyboard_layout(string layout, string keyCode, Key expected)
    {
        using var display = new VirtualDisplay();
        var strokes = new List<Key>();
        var host = new WindowHost(Settings, "Test") { ShotAfterFrames = 1200 };
        host.EndsWhen = () =>
        {
            strokes.AddRange(Module<InputState>.Current.Strokes.Where(stroke => stroke.Key is >= Key.A and <= Key.Z).Select(stroke => stroke.Key));
            return strokes.Count > 0;
        };
        host.Run(() => Task.Run(() =>
        {
            display.Do("search", "--sync", "--name", "Test", "windowfocus", "--sync");
            display.Do("exec", "--sync", "setxkbmap", layout);
            display.Do("keydown", "37", "key", keyCode, "keyup", "37");
        }));
        Assert.Equal([expected], strokes);
    }

    [Fact]
    public void A_hidden_window_draws_nothing_but_keeps_running()
    {
        using var display = new VirtualDisplay();
        bool wasDrawn = false, hasStopped = false;
        var host = new WindowHost(Settings, "Test") { ShotAfterFrames = 1200 };
        host.EndsWhen = () =>
        {
            int drawCalls = Module<GraphicsState>.Current.DrawCalls;
            if (drawCalls > 0 && !wasDrawn)
                display.Do("search", "--sync", "--name", "Test", "windowunmap", "--sync");
            wasDrawn |= drawCalls > 0;
            return hasStopped = wasDrawn && drawCalls == 0 && SDL3.SDL_ScreenSaverEnabled();
        };
        host.Run(() =>
        {
            App.RunInBackground = App.KeepAwake = true;
            FillScene();
        });
        Assert.True(hasStopped);
    }

    [Fact]
    public void While_hidden_a_camera_with_a_render_target_draws_its_first_frame_and_then_seldom()
    {
        using var host = new HeadlessHost(Settings, drawing: true);
        FillScene();
        GraphicsState graphics = Module<GraphicsState>.Current;
        graphics.IsScreenHidden = true;
        Camera camera = Module<RenderLists>.Current.Cameras[0]!;
        camera.Target = new(16, 16, 24);
        Assert.True(StepDraws());
        Assert.InRange(Enumerable.Range(0, 200).Count(_ => StepDraws()), 1, 4);
        camera.Target = new(16, 16, 24);
        Assert.True(StepDraws());
        camera.Enabled = false;
        camera.Enabled = true;
        Assert.True(StepDraws());

        bool StepDraws()
        {
            host.Step();
            return graphics.DrawCalls > 0;
        }
    }

    [Fact]
    public async Task Close_ends_a_game_that_is_paused_for_lack_of_focus()
    {
        using var display = new VirtualDisplay();
        var host = new WindowHost(Settings, "Test");
        Task closing = Task.CompletedTask;
        Assert.Equal(0, host.Run(() =>
        {
            App.RunInBackground = false;
            closing = Task.Run(() =>
            {
                try
                {
                    display.Do("search", "--sync", "--name", "Test", "windowfocus", "--sync", "windowunmap", "--sync");
                }
                finally
                {
                    host.Close();
                }
            });
        }));
        await closing;
    }

    private static void FillScene()
    {
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Transform.Position = new(0, 1, -3);
        camera.Transform.LookAt(Vector3.Zero);
        new SceneObject("sun").Add<Light>().Transform.Angles = new(50, -30, 0);
        var ball = new SceneObject("ball").Add<DrawnMesh>();
        ball.Mesh = BuiltIn.Load<Mesh>("Sphere");
        ball.SharedMaterial = new Material(Shader.Find("Stage/Lit")!);
        ball.SharedMaterial.Set("_Color", new Color(1, 0.6f, 0.2f));
        var label = new SceneObject("label", new SceneObject("canvas").Add<Canvas>().Transform).Add<Label>();
        label.Text = "你好, window";
        label.FontSize = 30;
        label.Rectangle.SizeDifference = new(300, 50);
        label.Rectangle.AnchoredPosition = new(0, 90);
    }

    private sealed class Listener : StageBehaviour
    {
        public string Typed = "";
        [NotStored] public List<string> Seen = [];

        protected override void OnEnabled() => Module<InputState>.Current.TypingArea = new(0, 0, 100, 20);

        protected override void OnFrame()
        {
            Typed += string.Concat(Module<InputState>.Current.Strokes.Select(stroke => stroke.Text));
            // Record the wheel before the keys: both can arrive in the same frame, and the test checks their order.
            if (Mouse.Wheel.Y != 0)
                Seen.Add($"wheel {Mouse.Wheel.Y}");
            foreach (Key key in new[] { Key.A, Key.Escape })
            {
                if (Keyboard.Pressed(key))
                    Seen.Add("pressed " + key);
            }

            Seen.AddRange(Touches.Active.Where(touch => touch is { Finger: > 0, Phase: TouchPhase.Began }).Select(touch => $"finger {touch.Finger}"));
            if (Mouse.Pressed(0))
                Seen.Add($"down {Mouse.Position.X} {Mouse.Position.Y}");
            if (Mouse.Released(0))
                Seen.Add($"up {Mouse.Position.X} {Mouse.Position.Y}");
            if (Keyboard.Released(Key.Escape))
                App.Quit();
        }
    }
}
