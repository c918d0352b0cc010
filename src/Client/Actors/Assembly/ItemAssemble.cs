using Engine.Scene;
using QUON.Common;

namespace QUON.Resource;

/// <summary>Builds an item from an <see cref="ActorElementData"/>: one clone of a whole model.</summary>
public class ItemAssemble : ActorAssemble
{
    private string? modelKey;

    public override EActorType GetInstanceType() => EActorType.Item_Type;

    public override bool Create(ActorResDataBase? actorResData, SceneObject? parentObj, InstanceLoadedCallBack? fun)
    {
        BeginBuild(parentObj, fun);
        modelKey = (actorResData as ActorElementData)?.mesh;
        AddResData(modelKey, EAssetType.Asset_SceneObject, actorResData?.resPriority ?? 0);
        return CreateCallBackForList(parentObj);
    }

    public override SceneObject? Generate(SceneObject? parentObj)
    {
        ReleasePreviousBuild();
        if (string.IsNullOrEmpty(modelKey))
            return null;
        sceneObject = parentObj;
        if (mActorObj == null)
            mActorObj = TakeClone(ActorSceneObjectRes.GetInstance(), modelKey);
        return mActorObj;
    }

    public override void Clear()
    {
        base.Clear();
        modelKey = null;
    }
}
