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
    private static World? living;

    private readonly List<Action> endings = [];

    public World(HostSettings settings, Func<string, bool> openUrl, Action<LogEntry, object?> logOutput, GlDevice? card)
    {
        if (living != null)
            throw new InvalidOperationException("There is a world already: dispose its host first.");

        Clocks = Begin(new Clocks());
        Queue = Begin(new MainQueue());
        Log = Begin(new LogBook(logOutput));
        Waits = Begin(new Waits());
        Updates = Begin(new UpdateList());
        Facts = Begin(FactsOf(settings, openUrl));
        Directory.CreateDirectory(Facts.Persistent);
        Directory.CreateDirectory(Facts.Temporary);
        Preferences = Begin(new PreferenceStore(Facts.Persistent + "/preferences.json"));
        Device = Begin(new DeviceFacts(Facts.Persistent, settings.Language, settings.Reachability));
        Screen = Begin(new ScreenState(settings.Width, settings.Height));
        Layers = Begin(new LayerTable(settings.Layers));
        Tree = Begin(new SceneTree(Clocks));
        Routines = Begin(new RoutineRunner(Clocks));
        AssetKinds = Begin(new AssetKinds());
        Assets = Begin(new AssetStore(AssetKinds, Facts));
        Scenes = Begin(new SceneSwitch(Assets, Tree));
        Transfers = Begin(new Transfers());
        Pings = Begin(new PingAnswers());
        Native = Begin(new NativeClasses());
        Tweens = Begin(new TweenList(Clocks));
        Solids = Begin(new Solids(Tree));
        FlatShapes = Begin(new FlatShapes());
        Input = Begin(new InputState());
        Graphics = Begin(new GraphicsState(Clocks, Screen, Device, card));
        Meshes = Begin(new FrameMeshes(Graphics, Clocks));
        Rendering = Begin(new RenderLists(Graphics, Meshes, Clocks, new Pipelines(Assets.BuiltIns)));
        Commands = Begin(new CommandRunner(Rendering, Graphics));
        Fonts = Begin(new FontLibrary());
        Ui = Begin(new UiState(Graphics, Rendering, Fonts, Screen, Tree, Input, Clocks));
        Animators = Begin(new Animators(Clocks, Tree));
        Emitters = Begin(new Emitters(Clocks));
        Audio = Begin(new AudioState());
        Videos = Begin(new VideoPlayers(Clocks));
        EnterContent();
        living = this;
    }

    public Clocks Clocks { get; }
    public MainQueue Queue { get; }
    public LogBook Log { get; }
    public Waits Waits { get; }
    public UpdateList Updates { get; }
    public AppFacts Facts { get; }
    public PreferenceStore Preferences { get; }
    public DeviceFacts Device { get; }
    public ScreenState Screen { get; }
    public LayerTable Layers { get; }
    public SceneTree Tree { get; }
    public RoutineRunner Routines { get; }
    public AssetKinds AssetKinds { get; }
    public AssetStore Assets { get; }
    public SceneSwitch Scenes { get; }
    public Transfers Transfers { get; }
    public PingAnswers Pings { get; }
    public NativeClasses Native { get; }
    public TweenList Tweens { get; }
    public Solids Solids { get; }
    public FlatShapes FlatShapes { get; }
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

    /// <summary>Runs one frame. The order of these calls is the frame order that game code relies on.</summary>
    public void Step(double seconds)
    {
        Clocks.Advance(seconds);
        Input.Advance();
        Queue.Run();
        Assets.Run();
        Scenes.Run();
        Videos.Run();
        Waits.Run(Clocks);
        Solids.RunTriggers();
        Tree.RunStarts();
        Ui.Pointer.Run();
        Tree.RunFrames();
        Tweens.Gather();
        Updates.Run();
        Tweens.Run();
        Routines.Run();
        Animators.Run();
        Emitters.Run();
        Tree.RunLateFrames();
        Audio.Run(seconds);
        Ui.Refresh();
        Rendering.Draw();
        Ui.Debug.Run();
        Routines.RunEnd();
        Graphics.EndPicture();
        Tree.RemovePendingDestroys();
    }

    public void SetFocus(bool focused)
    {
        if (!focused)
            Input.ReleaseAll();
        Queue.Post(_ => Tree.TellFocus(focused), null);
    }

    /// <summary>Shuts down: runs the quit hooks, destroys the scene, saves the preferences and detaches all modules.</summary>
    public void End()
    {
        Facts.IsQuitting = true;
        // Callbacks.Run logs exceptions, so that a failing step can't prevent shutdown or saving the preferences.
        Callbacks.Run(Tree.Quit);
        App.RaiseEnded();
        Callbacks.Run(Transfers.Close);
        Callbacks.Run(Assets.Close);
        Callbacks.Run(Preferences.Close);
        Queue.Close();
        Clocks.Release();
        for (int i = endings.Count - 1; i >= 0; i--)
            endings[i]();
        living = null;
    }

    private static AppFacts FactsOf(HostSettings settings, Func<string, bool> openUrl) => new()
    {
        Program = AppFacts.Clean(settings.Program ?? AppContext.BaseDirectory),
        Streaming = AppFacts.Clean(settings.Streaming!),
        Persistent = AppFacts.Clean(settings.Persistent!),
        Temporary = AppFacts.Clean(settings.Temporary!),
        Version = settings.Version ?? "1.0.0",
        Identifier = settings.Identifier ?? "",
        ProductName = settings.ProductName ?? "",
        Settings = settings.Values ?? new Dictionary<string, string>(),
        Platform = settings.Platform ?? AppFacts.ThisSystem,
        Random = settings.Seed is { } seed ? new Random(seed) : new Random(),
        OpenUrl = openUrl,
    };

    /// <summary>Registers each module's asset types and built-in assets.</summary>
    private void EnterContent()
    {
        GraphicsKinds.Enter(AssetKinds);
        TextKinds.Enter(AssetKinds);
        AnimationKinds.Enter(AssetKinds);
        AudioKinds.Enter(AssetKinds);
        AssetKinds.Add(".pipeline", StoredDocument.Decode, Pipeline.Make);
        PlainMeshes.Enter(Assets.BuiltIns);
        AnimationKinds.Enter(Assets.BuiltIns);
    }

    private T Begin<T>(T state) where T : class
    {
        endings.Add(Module<T>.End);
        return Module<T>.Begin(state);
    }
}
