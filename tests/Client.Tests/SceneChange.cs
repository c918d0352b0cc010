using Engine.Application;
using Engine.Assets;
using Engine.Hosting;

namespace Client.Tests;

internal static class SceneChange
{
    /// <summary>Loads an empty scene, which destroys everything that isn't kept.</summary>
    public static void ChangeScene(this HeadlessHost host)
    {
        string path = Folders.Temporary + "/next.bundle";
        Bundle.Write(path, [("next.scene", "[]"u8.ToArray())]);
        var bundle = Bundle.Open(path);
        Loading<string> loading = Scenes.Load("next");
        host.WaitUntil(() => loading.IsDone);
        bundle!.Unload();
    }
}
