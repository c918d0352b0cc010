using Engine.Graphics;
using QUON.Resource;
using varn;

namespace Outpost;

/// <summary>The pictures of the game's own screens. They stay loaded until all are given back.</summary>
public static class Art
{
    private static readonly Dictionary<(string, ResourceType), AssetRequest> requests = [];

    public static Texture? Picture(string name) => Load(name, ResourceType.Texture) as Texture;

    public static SpriteSheet? Icons => Load("icons", ResourceType.UIAtlas) as SpriteSheet;

    public static Sprite? Icon(string name) => Icons?.Find(name);

    /// <summary>Gives all back, so that the next screen shows what an update brought.</summary>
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
