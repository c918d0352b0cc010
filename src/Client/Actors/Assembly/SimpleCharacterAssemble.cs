using Engine.Animation;
using Engine.Application;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;

namespace QUON.Resource;

/// <summary>Builds a character from a <see cref="SimpleActorElementData"/>: one clone of a whole model.</summary>
public class SimpleCharacterAssemble : ActorAssemble
{
    private SimpleActorElementData? descriptor;
    private string? modelKey;

    public override EActorType GetInstanceType() => EActorType.Character_Type;

    public override bool Create(ActorResDataBase? actorResData, SceneObject? parentObj, InstanceLoadedCallBack? fun)
    {
        BeginBuild(parentObj, fun);
        descriptor = actorResData as SimpleActorElementData;
        modelKey = descriptor?.mesh;
        AddResData(modelKey, EAssetType.Asset_SceneObject, descriptor?.resPriority ?? 0);
        return CreateCallBackForList(parentObj);
    }

    public override SceneObject? Generate(SceneObject? parentObj)
    {
        ReleasePreviousBuild();
        if (string.IsNullOrEmpty(modelKey))
            return null;
        if (mActorObj != null)
            return mActorObj;
        if (sceneObject != parentObj)
        {
            sceneObject = parentObj;
            Log.Error("parent changed !!!!");
        }

        mActorObj = TakeClone(ActorSceneObjectRes.GetInstance(), modelKey);
        if (mActorObj == null)
        {
            Clear();
            return null;
        }

        mRenderDatas = new RendererData?[SlotCount];
        mRenderDatas[0] = new RendererData(mActorObj.GetAllBelow<Renderer>(inactive: true));
        return mActorObj;
    }

    /// <summary>Writes the descriptor's flag and dissolve colors to the model. False without descriptor or model.</summary>
    public bool InitMaterProperty(SimpleActorElementData? data)
    {
        if (data is null || mRenderDatas is null)
            return false;
        mRenderDatas[0]?.SetBlockColor(S_FlagColor, data.color);
        mRenderDatas[0]?.SetBlockColor(S_DissolveColor, data.dissolvecolor);
        return true;
    }

    public override void DynamicLoadAnimation(Animator? animator, SceneObject? parentObj)
    {
        base.DynamicLoadAnimation(animator, parentObj);
        if (SlotAnimatorControl != null && descriptor is not null)
            SlotAnimatorControl.Init(string.IsNullOrEmpty(descriptor.animController) ? modelKey : descriptor.animController, parentObj);
    }

    public override void Clear()
    {
        base.Clear();
        descriptor = null;
        modelKey = null;
    }
}
