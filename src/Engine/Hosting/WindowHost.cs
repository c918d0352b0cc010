namespace Engine.Hosting;

/// <summary>Runs the program in a window.</summary>
public sealed class WindowHost
{
    private readonly HostSettings settings;
    private readonly string title;

    /// <summary>Prepares the window; it opens with <see cref="Run"/>.</summary>
    public WindowHost(HostSettings settings, string title)
    {
        ArgumentNullException.ThrowIfNull(settings);
        (this.settings, this.title) = (settings, title);
    }

    /// <summary>Where the last picture is saved as a PNG; null: nowhere.</summary>
    public string? Shot { get; set; }

    /// <summary>After how many frames the program ends; 0: never.</summary>
    public int ShotAfterFrames { get; set; }

    /// <summary>Opens the window, calls <paramref name="start"/> before the first frame, and gives the exit code at the end.</summary>
    public int Run(Action start) => throw new NotSupportedException($"No window yet for {title}, {settings.Width} × {settings.Height}.");
}
