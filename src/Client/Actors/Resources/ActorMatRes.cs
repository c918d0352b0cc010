using Engine.Graphics;
using QUON.Common;
using varn;

namespace QUON.Resource;

/// <summary>Loads materials for the game code.</summary>
public class ActorMatRes : ActorRes<ActorMatRes>
{
    public override EAssetType GetResType() => EAssetType.Asset_Material;

    public override void OnActorResComplete(AssetRequest? resource) => StoreTemplate(resource, resource?.asset as Material);
}
