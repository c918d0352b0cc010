using Engine.Animation;
using QUON.Common;
using varn;

namespace QUON.Resource;

/// <summary>Loads animation controllers and clips.</summary>
public class ActorAnimRes : ActorRes<ActorAnimRes>
{
    public override EAssetType GetResType() => EAssetType.Asset_Anim;

    public override void OnActorResComplete(AssetRequest? resource)
    {
        // Clips keep their names: animation events are registered by clip name.
        if (resource is { isError: false, asset: AnimationController or MotionClip })
            StoreTemplate(resource, resource.asset, rename: resource.asset is AnimationController);
    }
}
