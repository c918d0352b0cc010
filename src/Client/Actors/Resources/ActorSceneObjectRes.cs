using QUON.Common;
using varn;

namespace QUON.Resource;

/// <summary>Loads and pools the whole models of simple characters and items.</summary>
public class ActorSceneObjectRes : ActorRes<ActorSceneObjectRes>
{
    public override EAssetType GetResType() => EAssetType.Asset_SceneObject;

    public override void OnActorResComplete(AssetRequest? resource) => StoreTemplate(resource, resource?.asset);
}
