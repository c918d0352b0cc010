using System.Diagnostics;
using SkiaSharp;

namespace EndToEnd;

/// <summary>Plays in a client's window: a virtual display with a keyboard, a mouse and a view of the screen.</summary>
internal sealed class Player : IDisposable
{
    // Far more than any reaction takes: only a game that doesn't react needs it.
    private static readonly TimeSpan timeout = TimeSpan.FromMinutes(2);

    private readonly Process server;
    private readonly string display;
    private string window = "";

    public Player()
    {
        server = Start("Xvfb", "-displayfd", "1", "-screen", "0", "640x360x24", "-nolisten", "tcp", "-noreset");
        display = ":" + server.StandardOutput.ReadLine();
    }

    /// <summary>Starts a client on this display and waits for its window.</summary>
    public Client Open(ProcessStartInfo start, string title)
    {
        start.Environment["DISPLAY"] = display;
        start.Environment.Remove("WAYLAND_DISPLAY");
        start.Environment.Remove("SDL_VIDEO_DRIVER");
        var client = new Client(start);
        // A search also fails when some window vanishes meanwhile, as one does while the client starts.
        Assert.True(SpinWait.SpinUntil(() => Try(out window, "search", "--onlyvisible", "--name", title), timeout));
        window = window.Split('\n')[0];
        Do("windowfocus", "--sync", window);
        return client;
    }

    public void Click(int x, int y) => Do("mousemove", "--window", window, $"{x}", $"{y}", "click", "1");

    /// <summary>Holds keys down until the screen meets the condition, for two seconds at most. Returns whether it did.</summary>
    public bool Hold(string[] keys, Func<SKBitmap, bool> until)
    {
        foreach (string key in keys)
            Do("keydown", key);
        bool isMet = Sees(until, TimeSpan.FromSeconds(2));
        foreach (string key in keys)
            Do("keyup", key);
        return isMet;
    }

    /// <summary>Watches the screen until it meets the condition.</summary>
    public bool Sees(Func<SKBitmap, bool> condition) => Sees(condition, timeout);

    /// <summary>Takes a picture of the screen without the mouse pointer.</summary>
    public SKBitmap Look()
    {
        using Process camera = Start(
            "ffmpeg", "-loglevel", "error", "-f", "x11grab", "-draw_mouse", "0", "-i", display, "-frames:v", "1", "-f", "image2pipe", "-c:v", "png", "-");
        using var file = new MemoryStream();
        camera.StandardOutput.BaseStream.CopyTo(file);
        camera.WaitForExit();
        return SKBitmap.Decode(file.ToArray());
    }

    public void Dispose()
    {
        server.Kill();
        server.WaitForExit();
        server.Dispose();
    }

    private bool Sees(Func<SKBitmap, bool> condition, TimeSpan limit) => SpinWait.SpinUntil(() =>
    {
        using SKBitmap screen = Look();
        return condition(screen);
    }, limit);

    private void Do(params string[] arguments) => Assert.True(Try(out _, arguments));

    private bool Try(out string output, params string[] arguments)
    {
        using Process tool = Start("xdotool", arguments);
        output = tool.StandardOutput.ReadToEnd();
        tool.WaitForExit();
        return tool.ExitCode == 0;
    }

    private Process Start(string program, params string[] arguments) =>
        Process.Start(new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true, Environment = { ["DISPLAY"] = display } })!;
}
