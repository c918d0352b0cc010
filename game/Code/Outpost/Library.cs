using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using QUON.Resource;
using varn;

namespace Outpost;

/// <summary>Synchronous access to the assets of the game's screens. They stay loaded until <see cref="Release"/>.</summary>
public static class Library
{
    private const float MaxRepairSeconds = 10;

    private static readonly Dictionary<(string, ResourceType), AssetRequest> requests = [];

    public static Texture? Picture(string name) => Load(name, ResourceType.Texture) as Texture;

    public static Texture? Background => Picture("background");

    /// <summary>What stands behind the panels.</summary>
    public static Texture? Backdrop => Picture("backdrop");

    public static SpriteSheet? Icons => Load("icons", ResourceType.UIAtlas) as SpriteSheet;

    public static Sprite? Icon(string? name) => Icons?.Find(name ?? "");

    public static T? Data<T>(string name) where T : DataObject => Load(name, ResourceType.ScriptObject) as T;

    public static T? Sound<T>(string name) where T : EngineObject => Load(name, ResourceType.Audio) as T;

    public static SceneObject? Template(string name) => Load(name, ResourceType.PanelTemplate) as SceneObject;

    public static SceneObject? Effect(string name) => Load(name, ResourceType.Particle) as SceneObject;

    /// <summary>Loads the pipeline for cameras with this index.</summary>
    public static Pipeline? Pipeline(int index) => Load($"pipeline{index}", ResourceType.ScriptObject) as Pipeline;

    /// <summary>
    /// Loads what the main screen and the panels' frame show. A damaged file is downloaded again first, which takes a while; without a network the screen opens as it is.
    /// </summary>
    public static Task LoadMainScreen()
    {
        float deadline = Time.Real + MaxRepairSeconds;
        _ = (Icons, Background, Backdrop);
        return Await.Until(() => Time.Real > deadline || requests.Values.All(request => request.isDone));
    }

    /// <summary>Releases all assets, so that they are loaded again after an update.</summary>
    public static void Release()
    {
        foreach (AssetRequest request in requests.Values)
            request.Release();
        requests.Clear();
    }

    private static EngineObject? Load(string name, ResourceType kind)
    {
        if (!requests.TryGetValue((name, kind), out AssetRequest? request))
        {
            if (AssetsManager.LoadAssetSync(name, kind) is not { } loading)
                return null;
            requests.Add((name, kind), request = loading);
        }

        return request.asset;
    }
}
