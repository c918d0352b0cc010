using QUON.Common;
using varn;

namespace QUON.Resource;

/// <summary>Loads and pools skeletons.</summary>
public class ActorBoneRes : ActorRes<ActorBoneRes>
{
    public override EAssetType GetResType() => EAssetType.Asset_Bone;

    public override void OnActorResComplete(AssetRequest? resource) => StoreTemplate(resource, resource?.asset);
}
