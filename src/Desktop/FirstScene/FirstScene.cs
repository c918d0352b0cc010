using System.Reflection;
using Engine.Application;
using Engine.Assets;

namespace Desktop;

/// <summary>What the player sees first: the loading screen, with the launcher that does the rest.</summary>
internal static class FirstScene
{
    public static void Open()
    {
        LoadAllParts();
        Loading<string> scene = Scenes.Load("launch");
        if (scene.Error.Length > 0)
            Log.Error($"The program is incomplete: {scene.Error}");
    }

    /// <summary>Scenes and the game's content name classes that no code here uses; they are found only in loaded assemblies.</summary>
    private static void LoadAllParts()
    {
        foreach (string path in Directory.EnumerateFiles(AppContext.BaseDirectory, "Quon.*.dll"))
            Assembly.Load(AssemblyName.GetAssemblyName(path));
    }
}
