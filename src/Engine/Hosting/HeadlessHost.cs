using System.Diagnostics;
using Engine.Application;
using Engine.Graphics;
using Engine.Input;

namespace Engine.Hosting;

/// <summary>Runs the engine without a window, for tests and tools. Frames and clocks advance only when the caller steps them.</summary>
public sealed class HeadlessHost : IDisposable
{
    private readonly World world;
    private readonly SynchronizationContext? formerContext = SynchronizationContext.Current;
    private readonly List<LogEntry> entries = [];
    private readonly List<string> openedUrls = [];
    private readonly List<string> ownFolders = [];
    private GraphicsWindow? window;
    private string noGraphicsReason = "This host doesn't render: create it with drawing: true.";
    private bool disposed;

    /// <summary>Starts the engine with the calling thread as its main thread. Throws if another host is still running.</summary>
    /// <param name="settings">Startup settings. Data folders left unset become temporary folders, deleted on dispose.</param>
    /// <param name="drawing">Whether to create an offscreen OpenGL context and render each frame.</param>
    public HeadlessHost(HostSettings? settings = null, bool drawing = false)
    {
        settings ??= new HostSettings();
        settings = settings with
        {
            Streaming = settings.Streaming ?? FreshFolder(),
            Persistent = settings.Persistent ?? FreshFolder(),
            Temporary = settings.Temporary ?? FreshFolder(),
            Reachability = settings.Reachability ?? Reachability.LocalNetwork,
        };
        try
        {
            if (drawing)
                OpenGraphics();
            world = new World(settings, OpenUrl, KeepEntry, window?.Card);
        }
        catch
        {
            window?.Dispose();
            RemoveFolders();
            throw;
        }

        world.Clocks.UseManualTime();
        SynchronizationContext.SetSynchronizationContext(world.Queue.Context);
    }

    /// <summary>The simulated wall-clock time that <see cref="Time.UtcNow"/> returns.</summary>
    public DateTime UtcNow
    {
        get => world.Clocks.UtcNow;
        set => world.Clocks.SetUtcNow(value);
    }

    /// <summary>The simulated network state that <see cref="Device.Reachability"/> returns.</summary>
    public Reachability Reachability
    {
        get => world.Device.Reachability;
        set => world.Device.FixedReachability = value;
    }

    /// <summary>Simulates pings: maps a host to its round trip in milliseconds of stepped time. Null uses the real network.</summary>
    /// <remarks>A result of -1 fails immediately; <see cref="int.MaxValue"/> never completes.</remarks>
    public Func<string, int>? PingAnswer
    {
        get => world.Pings.Answer;
        set => world.Pings.Answer = value;
    }

    /// <summary>A snapshot of all log entries so far.</summary>
    public IReadOnlyList<LogEntry> Entries
    {
        get
        {
            lock (entries)
                return [.. entries];
        }
    }

    /// <summary>The URLs passed to <see cref="App.OpenUrl"/>, which this host records instead of opening.</summary>
    public IReadOnlyList<string> OpenedUrls => openedUrls;

    /// <summary>True once <see cref="App.Quit"/> or <see cref="App.Restart"/> has been called.</summary>
    public bool QuitAsked => world.AppState.QuitAsked;

    /// <summary>True once <see cref="App.Restart"/> has been called.</summary>
    public bool RestartAsked => world.AppState.RestartAsked;

    /// <summary>The number of draw calls in the last frame.</summary>
    public int DrawCalls => world.Graphics.DrawCalls;

    /// <summary>How many matrices <see cref="Drawing.DrawInstanced"/> has sent to the GPU so far.</summary>
    public long UploadedMatrices => world.Meshes.UploadedMatrices;

    /// <summary>Reads the last rendered frame back into a new texture, which the caller owns. Throws without an OpenGL context.</summary>
    public Texture Picture() => world.Graphics.HasContext
        ? Texture.ReadBack(null, new(0, 0, world.Screen.Width, world.Screen.Height))
        : throw new InvalidOperationException(noGraphicsReason);

    /// <summary>The audio mixed during the last <see cref="Step"/> as interleaved stereo samples, at most 30 seconds.</summary>
    public float[] Sound => world.Audio.Output;

    /// <summary>Runs <paramref name="frames"/> frames, each advancing time by <paramref name="seconds"/>.</summary>
    public void Step(float seconds = 1f / 60, int frames = 1)
    {
        ObjectDisposedException.ThrowIf(disposed, this);
        SynchronizationContext.SetSynchronizationContext(world.Queue.Context);
        world.Audio.ClearOutput();
        for (int i = 0; i < frames; i++)
            world.Step(seconds);
    }

    /// <summary>Runs frames at the pace of real time until the predicate returns true. Returns false on timeout.</summary>
    public bool StepUntil(Func<bool> test, float realSeconds = 10)
    {
        ArgumentNullException.ThrowIfNull(test);
        var watch = Stopwatch.StartNew();
        double before = 0;
        while (!test())
        {
            if (watch.Elapsed.TotalSeconds > realSeconds)
                return false;
            Thread.Sleep(1);
            double now = watch.Elapsed.TotalSeconds;
            Step((float)(now - before));
            before = now;
        }

        return true;
    }

    /// <summary>Simulates the window gaining or losing focus.</summary>
    public void SetFocus(bool focused) => world.SetFocus(focused);

    /// <summary>Simulates a low-memory warning, which is raised in the next frame.</summary>
    public void RaiseLowMemory() => world.Queue.Post(static appState => ((AppState)appState!).RaiseLowMemory(), world.AppState);

    /// <summary>Simulates a window resize.</summary>
    public void Resize(int width, int height) => world.Screen.ResizeWindow(width, height);

    /// <summary>Simulates a key press, visible from the next frame.</summary>
    public void Press(Key key) => world.Input.SetKey(key, isDown: true);

    /// <summary>Simulates a key release, visible from the next frame.</summary>
    public void Release(Key key) => world.Input.SetKey(key, isDown: false);

    /// <summary>Simulates moving the mouse to a screen position.</summary>
    public void MoveMouse(Vector2 p) => world.Input.MoveMouse(p);

    /// <summary>Simulates pressing a mouse button: 0 left, 1 right, 2 middle.</summary>
    public void PressMouse(int button = 0) => world.Input.SetButton(button, isDown: true);

    /// <summary>Simulates releasing a mouse button: 0 left, 1 right, 2 middle.</summary>
    public void ReleaseMouse(int button = 0) => world.Input.SetButton(button, isDown: false);

    /// <summary>Simulates a touch event.</summary>
    public void SetTouch(Touch touch) => world.Input.SetTouch(touch);

    /// <summary>Simulates text input.</summary>
    public void Type(string text) => world.Input.Type(text);

    /// <summary>Shuts down the engine and deletes the temporary folders that this host created.</summary>
    public void Dispose()
    {
        if (disposed)
            return;
        disposed = true;
        world.End();
        window?.Dispose();
        RemoveFolders();
        SynchronizationContext.SetSynchronizationContext(formerContext);
    }

    private void OpenGraphics()
    {
        try
        {
            window = GraphicsWindow.OpenHidden();
        }
        catch (NoGraphicsException e)
        {
            noGraphicsReason = e.Message;
        }
    }

    private bool OpenUrl(string address)
    {
        openedUrls.Add(address);
        return true;
    }

    private void KeepEntry(LogEntry entry, object? about)
    {
        lock (entries)
            entries.Add(entry);
    }

    private string FreshFolder()
    {
        string folder = Directory.CreateTempSubdirectory("quon-").FullName;
        ownFolders.Add(folder);
        return folder;
    }

    private void RemoveFolders()
    {
        foreach (string folder in ownFolders)
        {
            if (Directory.Exists(folder))
                Directory.Delete(folder, recursive: true);
        }
    }
}
