namespace Engine.Application;

/// <summary>The state behind <see cref="App"/>, <see cref="Folders"/> and <see cref="Settings"/>, including quit and restart requests to the host.</summary>
internal sealed class AppState
{
    private static readonly AppState none = new();

    public static AppState Latest => Module<AppState>.Last ?? none;

    public string Program { get; init; } = "";
    public string Streaming { get; init; } = "";
    public string Persistent { get; init; } = "";
    public string Temporary { get; init; } = "";
    public string Version { get; init; } = "";
    public string Identifier { get; init; } = "";
    public string ProductName { get; init; } = "";
    public string Installer { get; init; } = "";
    public IReadOnlyDictionary<string, string> Settings { get; init; } = new Dictionary<string, string>();
    public Platform Platform { get; init; } = CurrentPlatform;
    public Random Random { get; init; } = Random.Shared;

    /// <summary>The host's callback for opening a URL; returns true on success.</summary>
    public Func<string, bool> OpenUrl { get; set; } = static _ => false;

    public bool IsPlaying { get; set; } = true;
    public bool IsQuitting { get; set; }
    public bool RunInBackground { get; set; } = true;
    public bool KeepAwake { get; set; }
    public LoadPriority LoadPriority { get; set; } = LoadPriority.Normal;
    public bool QuitAsked { get; set; }
    public bool RestartAsked { get; set; }

    public event Action? LowMemory;

    public static Platform CurrentPlatform => OperatingSystem.IsWindows() ? Platform.Windows : OperatingSystem.IsMacOS() ? Platform.MacOs : Platform.Linux;

    public static string NormalizePath(string folder)
    {
        string full = Path.GetFullPath(folder).Replace('\\', '/');
        return full.Length > 1 ? full.TrimEnd('/') : full;
    }

    public void RaiseLowMemory() => Callbacks.Run(ref LowMemory);

    /// <summary>This state outlives its host, whose objects the callbacks hold.</summary>
    public void DropCallbacks()
    {
        OpenUrl = static _ => false;
        LowMemory = null;
    }
}
