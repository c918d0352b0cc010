using Engine.Animation;
using Engine.Application;
using Engine.Assets;
using Engine.Audio;
using Engine.Graphics;
using Engine.Input;
using Engine.Native;
using Engine.Particles;
using Engine.Physics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Text;
using Engine.Tweening;
using Engine.Ui;
using Engine.Video;
using Engine.Web;

namespace Engine.Hosting;

/// <summary>Owns the state of all engine modules and runs the frame. Only one can exist per process at a time.</summary>
internal sealed class World
{
    private static World? current;

    private readonly List<Action> moduleResets = [];
    private readonly (string Name, Action Run)[] phases;
    private double frameSeconds;

    public World(HostSettings settings, Func<string, bool> openUrl, Action<LogEntry, object?> logOutput, GlDevice? card)
    {
        if (current != null)
            throw new InvalidOperationException("Another host is still running: dispose it first.");

        Clocks = Begin(new Clocks(), staysReadable: true);
        Queue = Begin(new MainQueue(), staysReadable: true);
        Log = Begin(new LogDispatcher(logOutput));
        Waits = Begin(new Waits());
        Updates = Begin(new UpdateList());
        AppState = Begin(CreateAppState(settings, openUrl), staysReadable: true);
        Directory.CreateDirectory(AppState.Persistent);
        Directory.CreateDirectory(AppState.Temporary);
        Preferences = Begin(new PreferenceStore(AppState.Persistent + "/preferences.json"), staysReadable: true);
        Device = Begin(new DeviceInfo(AppState.Persistent, settings.Language, settings.Reachability));
        Screen = Begin(new ScreenState(settings.Width, settings.Height));
        Layers = Begin(new LayerTable(settings.Layers));
        Tree = Begin(new SceneTree(Clocks));
        Routines = Begin(new RoutineRunner(Clocks));
        Assets = Begin(new AssetStore(AssetFormats.All, AppState));
        Scenes = Begin(new SceneSwitch(Assets, Tree));
        ActiveRequests = Begin(new ActiveRequests());
        Pings = Begin(new PingSimulation());
        Native = Begin(new NativeClasses());
        Tweens = Begin(new TweenList(Clocks));
        CollisionWorld3D = Begin(new CollisionWorld3D(Tree));
        CollisionWorld2D = Begin(new CollisionWorld2D());
        Input = Begin(new InputState());
        Graphics = Begin(new GraphicsState(Clocks, Screen, Device, card));
        Meshes = Begin(new FrameMeshes(Graphics, Clocks));
        Rendering = Begin(new RenderLists(Graphics, Meshes, Clocks, new Pipelines(Assets.BuiltIns)));
        Commands = Begin(new CommandRunner(Rendering, Graphics));
        Fonts = Begin(new FontLibrary(AppState.Program + "/resources/fonts"));
        Ui = Begin(new UiState(Graphics, Rendering, Fonts, Screen, Tree, Input, Clocks));
        Animators = Begin(new Animators(Clocks, Tree));
        Emitters = Begin(new Emitters(Clocks));
        Audio = Begin(new AudioState());
        Videos = Begin(new VideoPlayers(Clocks));
        phases = Phases();
        PrimitiveMeshes.Register(Assets.BuiltIns);
        AnimationAssets.Register(Assets.BuiltIns);
        current = this;
    }

    /// <summary>Receives the name of each phase after it has run, so that a benchmark can tell what took the time.</summary>
    public static Action<string>? PhaseEnded { get; set; }

    public Clocks Clocks { get; }
    public MainQueue Queue { get; }
    public LogDispatcher Log { get; }
    public Waits Waits { get; }
    public UpdateList Updates { get; }
    public AppState AppState { get; }
    public PreferenceStore Preferences { get; }
    public DeviceInfo Device { get; }
    public ScreenState Screen { get; }
    public LayerTable Layers { get; }
    public SceneTree Tree { get; }
    public RoutineRunner Routines { get; }
    public AssetStore Assets { get; }
    public SceneSwitch Scenes { get; }
    public ActiveRequests ActiveRequests { get; }
    public PingSimulation Pings { get; }
    public NativeClasses Native { get; }
    public TweenList Tweens { get; }
    public CollisionWorld3D CollisionWorld3D { get; }
    public CollisionWorld2D CollisionWorld2D { get; }
    public InputState Input { get; }
    public GraphicsState Graphics { get; }
    public FrameMeshes Meshes { get; }
    public RenderLists Rendering { get; }
    public CommandRunner Commands { get; }
    public FontLibrary Fonts { get; }
    public UiState Ui { get; }
    public Animators Animators { get; }
    public Emitters Emitters { get; }
    public AudioState Audio { get; }
    public VideoPlayers Videos { get; }

    /// <summary>Runs one frame.</summary>
    public void Step(double seconds)
    {
        frameSeconds = seconds;
        foreach (var (name, run) in phases)
        {
            run();
            PhaseEnded?.Invoke(name);
        }
    }

    public void SetFocus(bool focused)
    {
        if (!focused)
            Input.ReleaseAll();
        Queue.Post(_ => Tree.NotifyFocusChanged(focused), null);
    }

    /// <summary>Shuts down: runs the quit hooks, destroys the scene, saves the preferences and detaches all modules.</summary>
    public void End()
    {
        AppState.IsQuitting = true;
        // Callbacks.Run logs exceptions, so that a failing step can't prevent shutdown or saving the preferences.
        Callbacks.Run(Tree.Quit);
        App.RaiseEnded();
        Callbacks.Run(ActiveRequests.Close);
        Callbacks.Run(Assets.Close);
        Callbacks.Run(Preferences.Close);
        Queue.Close();
        Clocks.Release();
        AppState.DropCallbacks();
        for (int i = moduleResets.Count - 1; i >= 0; i--)
            moduleResets[i]();
        current = null;
    }

    private static AppState CreateAppState(HostSettings settings, Func<string, bool> openUrl) => new()
    {
        Program = AppState.NormalizePath(settings.Program ?? AppContext.BaseDirectory),
        Streaming = AppState.NormalizePath(settings.Streaming!),
        Persistent = AppState.NormalizePath(settings.Persistent!),
        Temporary = AppState.NormalizePath(settings.Temporary!),
        Version = settings.Version ?? "1.0.0",
        Identifier = settings.Identifier ?? "",
        ProductName = settings.ProductName ?? "",
        Settings = settings.Values ?? new Dictionary<string, string>(),
        Platform = settings.Platform ?? AppState.CurrentPlatform,
        Random = settings.Seed is { } seed ? new Random(seed) : new Random(),
        OpenUrl = openUrl,
    };

    /// <summary>The phases of a frame, in the order that game code relies on.</summary>
    private (string Name, Action Run)[] Phases() =>
    [
        ("clocks", () => Clocks.Advance(frameSeconds)),
        ("input", Input.Advance),
        ("posted work", Queue.Run),
        ("loads", Assets.Run),
        ("scenes", Scenes.Run),
        ("videos", Videos.Run),
        ("waits", () => Waits.Run(Clocks)),
        ("triggers", CollisionWorld3D.RunTriggers),
        ("OnStarted", Tree.RunStarts),
        ("UI events", Ui.Pointer.Run),
        ("OnFrame", Tree.RunFrames),
        ("tweens", Tweens.Gather),
        ("updates", Updates.Run),
        ("tweens", Tweens.Run),
        ("coroutines", Routines.Run),
        ("animators", Animators.Run),
        ("particles", Emitters.Run),
        ("OnLateFrame", Tree.RunLateFrames),
        ("audio", () => Audio.Run(frameSeconds)),
        ("UI layout", Ui.Refresh),
        ("drawing", Rendering.Draw),
        ("debug UI", Ui.Debug.Run),
        ("end of frame", Routines.RunEnd),
        ("graphics", Graphics.EndFrame),
        ("removal", Tree.RemovePendingDestroys),
    ];

    private T Begin<T>(T state, bool staysReadable = false) where T : class
    {
        moduleResets.Add(staysReadable ? Module<T>.EndReadable : Module<T>.End);
        return Module<T>.Begin(state);
    }
}
