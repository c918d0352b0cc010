using System.Reflection;

namespace Engine.Application;

/// <summary>The running application: its identity, global switches and shutdown.</summary>
public static class App
{
    /// <summary>The application's version, such as "1.0.0".</summary>
    public static string Version => AppState.Latest.Version;
    /// <summary>The application's unique identifier, such as "com.maker.game".</summary>
    public static string Identifier => AppState.Latest.Identifier;
    /// <summary>The application's display name.</summary>
    public static string ProductName => AppState.Latest.ProductName;
    /// <summary>The store or installer that the application came from; empty on desktops.</summary>
    public static string Installer => AppState.Latest.Installer;
    /// <summary>The engine's version.</summary>
    public static string EngineVersion { get; } = typeof(App).Assembly.GetName().Version!.ToString(3);
    /// <summary>The operating system, unless the host's settings override it.</summary>
    public static Platform Platform => AppState.Latest.Platform;
    /// <summary>Always false: there is no editor.</summary>
    public static bool IsEditor => false;
    /// <summary>True once shutdown has begun.</summary>
    public static bool IsQuitting => AppState.Latest.IsQuitting;
    /// <summary>True while the game is running; lets code that is shared with tools detect which of the two it is in.</summary>
    public static bool IsPlaying { get => State.IsPlaying; set => State.IsPlaying = value; }
    /// <summary>Whether frames keep running while the window is unfocused.</summary>
    public static bool RunInBackground { get => State.RunInBackground; set => State.RunInBackground = value; }
    /// <summary>Whether the screen saver is suppressed while the window can be seen.</summary>
    public static bool KeepAwake { get => State.KeepAwake; set => State.KeepAwake = value; }
    /// <summary>How much time per frame asset loading may use.</summary>
    public static LoadPriority LoadPriority { get => State.LoadPriority; set => State.LoadPriority = value; }
    /// <summary>The game's random number generator, seeded by the host. Main thread only.</summary>
    public static Random Random => State.Random;

    /// <summary>Raised on the main thread when the operating system reports low memory.</summary>
    public static event Action LowMemory
    {
        add => State.LowMemory += value;
        remove => State.LowMemory -= value;
    }

    /// <summary>Raised on the main thread when a host shuts down. Handlers stay subscribed across hosts; classes reset their static state here.</summary>
    public static event Action? Ended;

    private static AppState State => Module<AppState>.Current;

    /// <summary>Opens a URL in the system's default application. Returns false if that fails, or if the URL is relative or a file URL.</summary>
    public static bool OpenUrl(string address)
    {
        AppState appState = State;
        if (Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && uri.Scheme.Length > 0 && !uri.IsFile && address.Contains(':'))
            return appState.OpenUrl(address);
        Log.Error($"Only absolute URLs that are not file URLs can be opened: \"{address}\".");
        return false;
    }

    /// <summary>Quits after the current frame.</summary>
    public static void Quit() => State.QuitAsked = true;

    /// <summary>Quits after the current frame and relaunches the application with the same arguments.</summary>
    public static void Restart()
    {
        AppState appState = State;
        appState.QuitAsked = appState.RestartAsked = true;
    }

    /// <summary>Loads an assembly into the default load context. If one of the same name is already loaded, returns that one.</summary>
    /// <exception cref="BadImageFormatException">The bytes are not a .NET assembly.</exception>
    public static Assembly LoadCode(byte[] assembly)
    {
        ArgumentNullException.ThrowIfNull(assembly);
        return CodeLoader.Load(assembly);
    }

    /// <summary>Checks that <paramref name="image"/> is a .NET assembly. Nothing is loaded: this runtime needs no extra metadata.</summary>
    public static MetadataResult AddMetadata(byte[] image, MetadataMode mode)
    {
        ArgumentNullException.ThrowIfNull(image);
        return CodeLoader.NameOf(image) != null ? MetadataResult.Ok : MetadataResult.Failed;
    }

    internal static void RaiseEnded() => Callbacks.Run(ref Ended);
}

/// <summary>The supported operating systems.</summary>
public enum Platform
{
    /// <summary>Windows.</summary>
    Windows,
    /// <summary>macOS.</summary>
    MacOs,
    /// <summary>Linux.</summary>
    Linux,
}

/// <summary>How much time per frame asset loading may use.</summary>
public enum LoadPriority
{
    /// <summary>A small budget, which keeps the frame rate smooth.</summary>
    Low,
    /// <summary>The default budget.</summary>
    Normal,
    /// <summary>A large budget, for loading screens.</summary>
    High,
}

/// <summary>How <see cref="App.AddMetadata"/> interprets a metadata assembly.</summary>
public enum MetadataMode
{
    /// <summary>The assembly may contain more metadata than the application needs.</summary>
    Superset,
}

/// <summary>The outcome of <see cref="App.AddMetadata"/>.</summary>
public enum MetadataResult
{
    /// <summary>The metadata was accepted.</summary>
    Ok,
    /// <summary>The bytes are not a .NET assembly.</summary>
    Failed,
}
