using Engine.Scene;

namespace QUON.Common;

public partial class SimpleEntity
{
    /// <summary>Replaces the model's attach points with the game code's own lookup, until the entity is destroyed. Not used for baked models.</summary>
    public Func<int, Transform?>? GetBoneInfoFunc;

    private readonly AttachmentList attachments;
    private CharacterBoneInfo? boneInfo;

    public virtual Transform? GetBoneByIndex(int index, bool canEmpty = false)
    {
        if (model == null)
            return null;
        Transform? bone = FindBone(index);
        return bone.OrNull() ?? (canEmpty ? null : model.Transform);
    }

    /// <summary>Parents a transform under an attach point. Returns the attachment id, or -1 while the entity is not ready.</summary>
    public virtual int AttachingSth(Transform? trans, int attachedPointIndex, Vector3 offSet) =>
        trans == null || !IsReady() ? CActorAttachData.UN_VALID_ID : attachments.Add(trans, attachedPointIndex, offSet, bindNow: true);

    /// <summary>Has the game code create an actor and attaches it; it is removed with the attachment. Returns the attachment id, or -1.</summary>
    public int AttachingSth(string resName, int attachBoneIndex, Vector3 offset, Vector3 euler, float scale = 1)
    {
        ActorInstance? actor = Bridge_AOT.CreateSimpleActorInstance(resName, scale, priority: 0, LayerUtils.DefaultLayer, use_fake: false);
        return actor == null
            ? CActorAttachData.UN_VALID_ID
            : attachments.Add(actor.tran, attachBoneIndex, offset, bindNow: true, actor, euler, autoRemove: true);
    }

    public virtual void UnAttachSth(Transform? attachTran) => attachments.Remove(attachments.Find(attachTran));

    public void UnAttachSth(int dataID) => attachments.Remove(attachments.Find(dataID));

    public void UnAttachAll() => attachments.RemoveAll();

    public CActorAttachData? GetAttachDataByAttachTran(Transform? attachTran) => attachments.Find(attachTran);

    public CActorAttachData? GetAttachDataByID(int dataID) => attachments.Find(dataID);

    public CActorAttachData? GetAttachDataByActor(ActorInstance? actor) => attachments.Find(actor);

    /// <summary>Has the game code put an effect on the model. Returns the game code's id for it, or 0 without a model.</summary>
    public int AddEffect(int effectId, int layer = 0) =>
        model == null ? 0 : Bridge_AOT.AddFxByEffectID4Actor(effectId, this, model.Transform.Rotation, EParticleType.Static, layer);

    private Transform? FindBone(int index)
    {
        if (animator.GetAnimMode() == EAnimatorMode.AnimationIns)
            return animator.BindBakedBone(index);
        return GetBoneInfoFunc is { } lookUp ? lookUp(index) : boneInfo.OrNull()?.GetBone(index);
    }
}
