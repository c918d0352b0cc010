using QUON.Common;
using varn;

namespace QUON.Resource;

/// <summary>Loads and pools character parts.</summary>
public class ActorMeshRes : ActorRes<ActorMeshRes>
{
    public override EAssetType GetResType() => EAssetType.Asset_Mesh;

    public override void OnActorResComplete(AssetRequest? resource) => StoreTemplate(resource, resource?.asset);
}
