using System.Diagnostics;
using Engine.Application;
using Engine.Graphics;
using Engine.Input;

namespace Engine.Hosting;

/// <summary>Runs a world without a window: frames come only when asked for, and all clocks go by them.</summary>
public sealed class HeadlessHost : IDisposable
{
    private readonly World world;
    private readonly SynchronizationContext? formerContext = SynchronizationContext.Current;
    private readonly List<LogEntry> entries = [];
    private readonly List<string> openedUrls = [];
    private readonly List<string> ownFolders = [];
    private GraphicsWindow? window;
    private string whyNoPicture = "This host doesn't draw: make it with drawing: true.";
    private bool disposed;

    /// <summary>Makes the world; the calling thread becomes its main thread. Folders that are not given are fresh temporary ones; with <paramref name="drawing"/> pictures are drawn.</summary>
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
                OpenCard();
            world = new World(settings, OpenUrl, KeepEntry, window?.Card);
        }
        catch
        {
            window?.Dispose();
            RemoveFolders();
            throw;
        }

        world.Clocks.TakeByHand();
        SynchronizationContext.SetSynchronizationContext(world.Queue.Context);
    }

    /// <summary>The wall clock.</summary>
    public DateTime UtcNow
    {
        get => world.Clocks.UtcNow;
        set => world.Clocks.SetUtcNow(value);
    }

    /// <summary>How the machine is connected.</summary>
    public Reachability Reachability
    {
        get => world.Device.Reachability;
        set => world.Device.FixedReachability = value;
    }

    /// <summary>How many stepped milliseconds a ping to a host takes: -1 fails at once, the largest number never ends. Null: the machine's network answers.</summary>
    public Func<string, int>? PingAnswer
    {
        get => world.Pings.Answer;
        set => world.Pings.Answer = value;
    }

    /// <summary>Everything that was logged.</summary>
    public IReadOnlyList<LogEntry> Entries
    {
        get
        {
            lock (entries)
                return [.. entries];
        }
    }

    /// <summary>The addresses that were to be opened.</summary>
    public IReadOnlyList<string> OpenedUrls => openedUrls;

    /// <summary>Whether the program wanted to end.</summary>
    public bool QuitAsked => world.Facts.QuitAsked;

    /// <summary>Whether the program wanted to start again.</summary>
    public bool RestartAsked => world.Facts.RestartAsked;

    /// <summary>How many draw calls the last frame took.</summary>
    public int DrawCalls => world.Graphics.DrawCalls;

    /// <summary>How many matrices <see cref="Drawing.DrawInstanced"/> has sent to the GPU so far.</summary>
    public long UploadedMatrices => world.Meshes.UploadedMatrices;

    /// <summary>The picture of the last frame.</summary>
    public Texture Picture() => world.Graphics.HasContext
        ? Texture.ReadBack(null, new(0, 0, world.Screen.Width, world.Screen.Height))
        : throw new InvalidOperationException(whyNoPicture);

    /// <summary>What was heard in the last <see cref="Step"/>, at most 30 seconds: samples of left and right in turn.</summary>
    public float[] Sound => world.Audio.Heard;

    /// <summary>Runs frames of so many seconds.</summary>
    public void Step(float seconds = 1f / 60, int frames = 1)
    {
        ObjectDisposedException.ThrowIf(disposed, this);
        SynchronizationContext.SetSynchronizationContext(world.Queue.Context);
        world.Audio.ForgetHeard();
        for (int i = 0; i < frames; i++)
            world.Step(seconds);
    }

    /// <summary>Runs frames as long as the real time that passes, until a test holds; false when that takes too long.</summary>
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

    /// <summary>The window gets or loses the focus.</summary>
    public void SetFocus(bool focused) => world.SetFocus(focused);

    /// <summary>The system says that memory is short.</summary>
    public void RaiseLowMemory() => world.Queue.Post(static facts => ((AppFacts)facts!).RaiseLowMemory(), world.Facts);

    /// <summary>The window gets another size.</summary>
    public void Resize(int width, int height) => world.Screen.ResizeWindow(width, height);

    /// <summary>A key goes down.</summary>
    public void Press(Key key) => world.Input.SetKey(key, true);

    /// <summary>A key goes up.</summary>
    public void Release(Key key) => world.Input.SetKey(key, false);

    /// <summary>The mouse moves to a place on the screen.</summary>
    public void MoveMouse(Vector2 p) => world.Input.MoveMouse(p);

    /// <summary>A mouse button goes down.</summary>
    public void PressMouse(int button = 0) => world.Input.SetButton(button, true);

    /// <summary>A mouse button goes up.</summary>
    public void ReleaseMouse(int button = 0) => world.Input.SetButton(button, false);

    /// <summary>A finger does something.</summary>
    public void SetTouch(Touch touch) => world.Input.SetTouch(touch);

    /// <summary>Somebody types a text.</summary>
    public void Type(string text) => world.Input.Type(text);

    /// <summary>Ends the program and its world.</summary>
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

    private void OpenCard()
    {
        try
        {
            window = GraphicsWindow.OpenHidden();
        }
        catch (NoGraphicsException e)
        {
            whyNoPicture = e.Message;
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
