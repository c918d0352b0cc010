using System.Reflection;
using Engine.Application;
using Engine.Assets;

namespace Desktop;

/// <summary>What the player sees first: the loading screen, with the launcher that does the rest.</summary>
internal static class FirstScene
{
    private const float QuickStartSeconds = 5;

    public static void Open()
    {
        LoadAllParts();
        Loading<string> scene = Scenes.Load("launch");
        if (scene.Error.Length > 0)
            Log.Error($"The program is incomplete: {scene.Error}");
    }

    /// <summary>True during the start-up's some 50 steps of a frame each. A start that takes longer waits for the network or the player instead.</summary>
    public static bool IsStarting => Launcher.Instance is not { inited: true } && Time.Real < QuickStartSeconds;

    /// <summary>Whether the game has closed the loading screen and shows its own.</summary>
    public static bool IsOver => Launcher.Instance is { inited: true } && !LoadingController.isLoading;

    /// <summary>What a dialog wants from the player; null when there is none.</summary>
    public static string? Question => UpdateDialogController.Instance is { IsActive: true } dialog ? dialog.m_MessageLab?.Text ?? "" : null;

    /// <summary>Scenes and the game's content name classes that no code here uses; they are found only in loaded assemblies.</summary>
    private static void LoadAllParts()
    {
        foreach (string path in Directory.EnumerateFiles(AppContext.BaseDirectory, "Quon.*.dll"))
            Assembly.Load(AssemblyName.GetAssemblyName(path));
    }
}
