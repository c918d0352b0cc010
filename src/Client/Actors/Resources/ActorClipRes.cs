using Engine.Animation;
using Engine.Application;
using QUON.Resource;
using varn;

namespace QUON.Common;

/// <summary>Loads clips without storing templates: callers take the clip from the request.</summary>
public class ActorClipRes : ActorRes<ActorClipRes>
{
    public override EAssetType GetResType() => EAssetType.Asset_Anim;

    public override void OnActorResComplete(AssetRequest? resource)
    {
        if (resource is not null && resource.GetAsset<MotionClip>() == null)
            Log.Error("clip instantiate is error!!!");
    }
}
