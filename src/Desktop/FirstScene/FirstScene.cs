using System.Reflection;
using Engine.Application;
using Engine.Assets;

namespace Desktop;

/// <summary>The launch scene: the loading screen, and the launcher that runs the startup sequence.</summary>
internal static class FirstScene
{
    private const float QuickStartSeconds = 5;

    public static void Open()
    {
        LoadAllAssemblies();
        Loading<string> scene = Scenes.Load("launch");
        if (scene.Error.Length > 0)
            Log.Error($"The installation is incomplete; failed to load the launch scene: {scene.Error}");
    }

    /// <summary>
    /// True during startup, whose roughly 50 steps take a frame each. Turns false after a few seconds regardless, since a slower startup is
    /// waiting for the network or the player.
    /// </summary>
    public static bool IsStarting => Launcher.Instance is not { inited: true } && Time.Real < QuickStartSeconds;

    /// <summary>True once startup has finished and the game has closed the loading screen.</summary>
    public static bool IsFinished => Launcher.Instance is { inited: true } && !LoadingController.isLoading;

    /// <summary>The message of the open startup dialog, or null if none is open.</summary>
    public static string? DialogMessage => UpdateDialogController.Instance is { IsActive: true } dialog ? dialog.m_MessageLab?.Text ?? "" : null;

    /// <summary>Loads all of the client's assemblies. Scenes and content refer to classes by name, and only loaded assemblies are searched.</summary>
    private static void LoadAllAssemblies()
    {
        foreach (string path in Directory.EnumerateFiles(AppContext.BaseDirectory, "Quon*.dll"))
            Assembly.Load(AssemblyName.GetAssemblyName(path));
    }
}
