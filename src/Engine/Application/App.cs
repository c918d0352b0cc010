using System.Reflection;

namespace Engine.Application;

/// <summary>The program: what it is, what it may do, and its end.</summary>
public static class App
{
    /// <summary>The program's own version.</summary>
    public static string Version => AppFacts.Latest.Version;
    /// <summary>Its unique name, such as "com.maker.game".</summary>
    public static string Identifier => AppFacts.Latest.Identifier;
    /// <summary>Its name for people.</summary>
    public static string ProductName => AppFacts.Latest.ProductName;
    /// <summary>Who installed it; empty on desktops.</summary>
    public static string Installer => AppFacts.Latest.Installer;
    /// <summary>The engine's version.</summary>
    public static string EngineVersion { get; } = typeof(App).Assembly.GetName().Version!.ToString(3);
    /// <summary>The system that it runs on.</summary>
    public static Platform Platform => AppFacts.Latest.Platform;
    /// <summary>Always false: there is no editor.</summary>
    public static bool IsEditor => false;
    /// <summary>Whether the program is ending.</summary>
    public static bool IsQuitting => AppFacts.Latest.IsQuitting;
    /// <summary>Whether the game runs, for code that also serves tools.</summary>
    public static bool IsPlaying { get => Facts.IsPlaying; set => Facts.IsPlaying = value; }
    /// <summary>Whether frames go on while the window has no focus.</summary>
    public static bool RunInBackground { get => Facts.RunInBackground; set => Facts.RunInBackground = value; }
    /// <summary>Whether the screen stays on.</summary>
    public static bool KeepAwake { get => Facts.KeepAwake; set => Facts.KeepAwake = value; }
    /// <summary>How much of a frame loading may take.</summary>
    public static LoadPriority LoadPriority { get => Facts.LoadPriority; set => Facts.LoadPriority = value; }
    /// <summary>Random numbers for the game.</summary>
    public static Random Random => Facts.Random;

    /// <summary>The system is short of memory.</summary>
    public static event Action LowMemory
    {
        add => Facts.LowMemory += value;
        remove => Facts.LowMemory -= value;
    }

    /// <summary>A world has ended. Keeps its listeners: classes with static state clear themselves here.</summary>
    public static event Action? Ended;

    private static AppFacts Facts => Module<AppFacts>.Current;

    /// <summary>Opens a web address with the system's program for it; false when refused.</summary>
    public static bool OpenUrl(string address)
    {
        AppFacts facts = Facts;
        if (Uri.TryCreate(address, UriKind.Absolute, out Uri? uri) && uri.Scheme.Length > 0 && !uri.IsFile && address.Contains(':'))
            return facts.OpenUrl(address);
        Log.Error($"Only absolute addresses are opened, and no files: \"{address}\".");
        return false;
    }

    /// <summary>Ends the program after this frame.</summary>
    public static void Quit() => Facts.QuitAsked = true;

    /// <summary>Ends the program after this frame and starts it again with the same arguments.</summary>
    public static void Restart()
    {
        AppFacts facts = Facts;
        facts.QuitAsked = facts.RestartAsked = true;
    }

    /// <summary>Loads an assembly so that others find it by name; one already loaded is returned.</summary>
    public static Assembly LoadCode(byte[] assembly)
    {
        ArgumentNullException.ThrowIfNull(assembly);
        return CodeLoader.Load(assembly);
    }

    /// <summary>Looks at a metadata image. This run time needs none, so it only says whether it is one.</summary>
    public static MetadataResult AddMetadata(byte[] image, MetadataMode mode)
    {
        ArgumentNullException.ThrowIfNull(image);
        return CodeLoader.NameOf(image) != null ? MetadataResult.Ok : MetadataResult.Failed;
    }

    internal static void RaiseEnded() => Callbacks.Run(Ended);
}

/// <summary>The systems that the program runs on.</summary>
public enum Platform
{
    /// <summary>Windows.</summary>
    Windows,
    /// <summary>macOS.</summary>
    MacOs,
    /// <summary>Linux.</summary>
    Linux,
}

/// <summary>How much of a frame loading may take.</summary>
public enum LoadPriority
{
    /// <summary>Little: the game runs smoothly.</summary>
    Low,
    /// <summary>Some.</summary>
    Normal,
    /// <summary>Much: for loading screens.</summary>
    High,
}

/// <summary>How a metadata image is taken.</summary>
public enum MetadataMode
{
    /// <summary>It may hold more than the program needs.</summary>
    Superset,
}

/// <summary>What became of a metadata image.</summary>
public enum MetadataResult
{
    /// <summary>Taken.</summary>
    Ok,
    /// <summary>It is no metadata image.</summary>
    Failed,
}
