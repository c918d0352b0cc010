using System.Diagnostics;
using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Assets;
using Engine.Audio;
using Engine.Graphics;

namespace Engine.Hosting;

/// <summary>Runs the engine in a window, driven by real time.</summary>
public sealed class WindowHost
{
    // Keep running slowly while hidden, so that the game still answers its server and finishes its fades.
    private const double HiddenFrameSeconds = 0.05;
    private const double HurriedFrameSeconds = 0.002;

    private readonly HostSettings settings;
    private readonly string title;
    private volatile bool isClosing;
    private string? failure;

    /// <summary>Stores the settings; the window opens in <see cref="Run"/>.</summary>
    public WindowHost(HostSettings settings, string title)
    {
        ArgumentNullException.ThrowIfNull(settings);
        string program = settings.Program ?? AppContext.BaseDirectory;
        string data = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create);
        // On Windows, "Heroes: Dawn" can't be the name of a folder.
        string folder = string.Concat(title.Split(Path.GetInvalidFileNameChars()));
        this.title = title;
        this.settings = settings with
        {
            Streaming = settings.Streaming ?? Path.Combine(program, "streaming"),
            Persistent = settings.Persistent ?? Path.Combine(data, folder),
            Temporary = settings.Temporary ?? Path.Combine(Path.GetTempPath(), folder),
        };
    }

    /// <summary>The path of a PNG screenshot of the last frame, saved on exit; null for none.</summary>
    public string? Shot { get; set; }

    /// <summary>Quits after this many frames; 0 means no limit.</summary>
    public int ShotAfterFrames { get; set; }

    /// <summary>Scales the window's initial size as the display scales its content, up to nine tenths of the usable screen.</summary>
    public bool FitsDisplay { get; set; }

    /// <summary>Also shows the error that ends the application in a message box, for players who started it without a console.</summary>
    public bool ShowsErrors { get; set; }

    /// <summary>Polled after each rendered frame; returning true quits the application.</summary>
    public Func<bool>? EndsWhen { get; set; }

    /// <summary>While this returns true, extra unrendered frames run, so that work that advances once a frame isn't limited by the refresh rate.</summary>
    public Func<bool>? HurriesWhile { get; set; }

    /// <summary>Opens the window, calls <paramref name="start"/> and runs frames until the application quits. Returns the process exit code.</summary>
    public int Run(Action start)
    {
        ArgumentNullException.ThrowIfNull(start);
        bool restarts = false;
        failure = null;
        using (var printer = new LogPrinter())
        {
            try
            {
                GraphicsWindow.SetApplication(title, settings.Version, settings.Identifier);
                if (!ImageCodec.IsAvailable)
                    throw new NoGraphicsException("The image and font library can't be loaded", "libfontconfig1");
                using GraphicsWindow window = GraphicsWindow.Open(title, settings.Width, settings.Height, FitsDisplay);
                RunWorld(window, printer, start, out restarts);
            }
            catch (NoGraphicsException e)
            {
                Console.Error.WriteLine(failure = e.Message);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Console.Error.WriteLine(failure = $"The application can't access its data folder: {e.Message}");
            }
        }

        if (failure != null && ShowsErrors)
            GraphicsWindow.ShowError(title, failure);
        if (restarts)
            StartAgain();
        return failure == null ? 0 : 1;
    }

    /// <summary>Ends <see cref="Run"/> as closing the window would, even while the game is paused. Safe to call from any thread.</summary>
    public void Close() => isClosing = true;

    private void RunWorld(GraphicsWindow window, LogPrinter printer, Action start, out bool restarts)
    {
        Int2 pixels = window.Pixels;
        var world = new World(settings with { Width = pixels.X, Height = pixels.Y }, GraphicsWindow.OpenUrl, (entry, _) => printer.Write(entry), window.Card);
        SynchronizationContext? former = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(world.Queue.Context);
        using var speaker = new AudioDevice(world.Audio.Renderer);
        world.Audio.HasDevice = true;
        // The process ends when this returns, so the game first gets ten seconds to save. A closed terminal may send the signal again meanwhile.
        using var hangUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, _ =>
        {
            Close();
            Thread.Sleep(10_000);
        });
        try
        {
            var events = new WindowEvents(world, window);
            using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, events.Close);
            using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, events.Close);
            events.Measure();
            world.Screen.Display = window.Display;
            world.Screen.ApplyFullScreen = window.SetFullScreen;
            world.Graphics.Present = window.Show;
            world.Input.SystemClipboard = (GraphicsWindow.ReadClipboard, GraphicsWindow.WriteClipboard);
            if (BuiltIn.Load<Texture>("icon") is { } icon)
                window.SetIcon(icon);
            start();
            RunFrames(world, window, events, speaker);
            if (Shot != null)
                File.WriteAllBytes(Shot, world.Graphics.Surface.ToPng());
        }
        catch (Exception e)
        {
            Log.Exception(e);
            failure = $"An error has ended the application: {e.Message}";
        }
        finally
        {
            restarts = world.AppState.RestartAsked;
            world.End();
            SynchronizationContext.SetSynchronizationContext(former);
        }
    }

    private void RunFrames(World world, GraphicsWindow window, WindowEvents events, AudioDevice speaker)
    {
        var watch = Stopwatch.StartNew();
        double before = 0, nextDraw = 0;
        // Caps the frame rate without vsync; slightly shorter than a refresh, so that it never interferes with vsync.
        double shortest = 0.95 / window.RefreshRate;
        // SDL keeps the screen on from the start.
        bool keepsAwake = true;
        Rect? typingArea = null;
        for (int frame = 1; ; frame++)
        {
            bool isPaused = !events.HasFocus && !world.AppState.RunInBackground;
            events.Process(waits: isPaused);
            if (events.IsClosed || isClosing)
                return;
            speaker.Update();
            bool isHidden = Shot == null && window.IsHidden;
            if (keepsAwake != (world.AppState.KeepAwake && !isHidden))
            {
                keepsAwake = !keepsAwake;
                GraphicsWindow.KeepAwake(keepsAwake);
            }

            if (isPaused && !events.HasFocus)
            {
                if (events.IsExposed)
                    window.Show(world.Graphics.Surface);
                // Time spent paused must not count towards the next frame's delta.
                before = watch.Elapsed.TotalSeconds;
                frame--;
                continue;
            }

            double now = watch.Elapsed.TotalSeconds;
            bool hurries = ShotAfterFrames == 0 && HurriesWhile?.Invoke() == true, isExtra = hurries && now < nextDraw;
            world.Graphics.IsScreenHidden = isHidden || isExtra;
            world.Step(now - before);
            before = now;
            if (!isExtra)
                nextDraw = watch.Elapsed.TotalSeconds + shortest;
            if (world.AppState.QuitAsked || frame == ShotAfterFrames || (!isExtra && EndsWhen?.Invoke() == true))
                return;
            if (typingArea != world.Input.TypingArea)
            {
                typingArea = world.Input.TypingArea;
                window.SetTyping(typingArea);
            }

            double left = (hurries ? HurriedFrameSeconds : isHidden ? HiddenFrameSeconds : shortest) - (watch.Elapsed.TotalSeconds - now);
            if (left > 0)
                Thread.Sleep(TimeSpan.FromSeconds(left));
        }
    }

    private void StartAgain()
    {
        // When launched as "dotnet PROGRAM.dll", the process is dotnet and needs the DLL as its first argument.
        string process = Environment.ProcessPath!, program = Environment.GetCommandLineArgs()[0];
        bool isHosted = Path.GetFileNameWithoutExtension(process).Equals("dotnet", StringComparison.OrdinalIgnoreCase);
        string[] arguments = settings.Arguments ?? Environment.GetCommandLineArgs()[1..];
        Process.Start(process, isHosted ? [program, .. arguments] : arguments);
    }
}
