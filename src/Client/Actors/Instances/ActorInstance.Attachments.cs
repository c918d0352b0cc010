using Engine.Scene;

namespace QUON.Common;

public partial class ActorInstance
{
    private const int NoPoint = -1;

    private string? selfOffsetName;
    private int selfOffsetIndex = NoPoint;

    private protected AttachmentList Attachments { get; }

    public virtual Transform? GetBoneByIndex(int index, bool canEmpty = false) => OrHolder(m_BoneInfo.OrNull()?.GetBone(index), canEmpty);

    /// <summary>Like <see cref="GetBoneByIndex"/>, but also finds the bones of a baked model, which it binds.</summary>
    public Transform? GetBoneTransformByIndex(int index, bool canEmpty = false) =>
        m_CharacterAnimator?.GetAnimMode() == EAnimatorMode.AnimationIns
            ? OrHolder(m_CharacterAnimator.BindBakedBone(index), canEmpty)
            : GetBoneByIndex(index, canEmpty);

    /// <summary>The model's first active transform of that name, else the holder.</summary>
    public Transform GetBoneByName(string? name) => FindTranForName(m_ActorObj.OrNull()?.GetAllBelow<Transform>(), name);

    /// <summary>The first transform of that name, else the holder.</summary>
    public Transform FindTranForName(IEnumerable<Transform>? transforms, string? name) =>
        string.IsNullOrEmpty(name) ? tran : transforms?.FirstOrDefault(transform => transform.Name == name) ?? tran;

    /// <summary>
    /// Hangs another actor on an attach point, now or as soon as the model is there; it stays attached through changes of look.
    /// Returns the attachment id, or -1 for a null actor.
    /// </summary>
    /// <param name="attackedPoint">An <see cref="EStickBone"/> of this model.</param>
    /// <param name="attachingIns">The actor to attach.</param>
    /// <param name="offSet">Its local position under the bone.</param>
    /// <param name="euler">Its local rotation in degrees.</param>
    /// <param name="autoRemoveActor">Whether it is removed when the attachment ends. Otherwise the caller still owns it.</param>
    /// <param name="attachPointName">A bone of the attached model that is to lie on the attach point.</param>
    public int AttachingSth(
        int attackedPoint, ActorInstance? attachingIns, Vector3 offSet, Vector3 euler, bool autoRemoveActor = false, string? attachPointName = null)
    {
        if (attachingIns == null)
            return CActorAttachData.UN_VALID_ID;
        if (Attachments.Find(attachingIns) is null)
            attachingIns.SelfOffMoveByName(attachPointName);
        return Attachments.Add(attachingIns.tran, attackedPoint, offSet, CanBind, attachingIns, euler, autoRemoveActor);
    }

    public virtual int AttachingSth(Transform? trans, int attachedPointIndex, Vector3 offSet) =>
        this == null || trans == null ? CActorAttachData.UN_VALID_ID : Attachments.Add(trans, attachedPointIndex, offSet, CanBind);

    public virtual void UnAttachSth(Transform? attachTran) => Attachments.Remove(Attachments.Find(attachTran));

    public void UnAttachSth(ActorInstance? attachingIns) => Attachments.Remove(Attachments.Find(attachingIns));

    public void UnAttachSth(int dataID) => Attachments.Remove(Attachments.Find(dataID));

    public void UnAttachAll() => Attachments.RemoveAll();

    /// <summary>Hides all attached objects under the actor root until the next <see cref="DelayAttach"/>.</summary>
    public void TempUnAttachAll() => Attachments.HideAll();

    /// <summary>Binds the attachments that are waiting, if there is a model.</summary>
    public void DelayAttach()
    {
        if (m_ActorObj != null)
            Attachments.BindAll();
    }

    /// <summary>
    /// Moves the model, and those that replace it, so that the named bone lies at the holder's origin. False when there is no such bone, or no model yet.
    /// </summary>
    public bool SelfOffMoveByName(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return false;
        selfOffsetName = name;
        if (m_ActorObj == null)
            return false;
        Transform bone = FindTranForName(m_ActorObj.GetAllBelow<Transform>(inactive: true), name);
        if (bone == tran)
            return false;
        tran.LocalRotation = Quaternion.Identity;
        m_ActorObj.Active = !m_UseFake;
        AlignBoneWithHolder(m_ActorObj.Transform, bone);
        return true;
    }

    /// <summary>Moves the model so that an attach point lies at the holder's origin. False for a negative index, or when there is no model yet.</summary>
    public bool SelfOffMoveForIndex(int index)
    {
        if (index < 0)
            return false;
        selfOffsetIndex = index;
        if (m_ActorObj == null)
            return false;
        if (GetBoneByIndex(index, canEmpty: true) is { } bone)
            AlignBoneWithHolder(m_ActorObj.Transform, bone);
        return true;
    }

    /// <summary>Applies the remembered self offsets to a new model.</summary>
    public bool SelfOffMove()
    {
        // Moving by name resets the holder's rotation, which an attachment or the game may have set while the model was loading.
        Quaternion rotation = tran.LocalRotation;
        SelfOffMoveByName(selfOffsetName);
        tran.LocalRotation = rotation;
        SelfOffMoveForIndex(selfOffsetIndex);
        return true;
    }

    internal void ForgetSelfOffset()
    {
        selfOffsetName = null;
        selfOffsetIndex = NoPoint;
    }

    // While a new look loads, the old model is still on screen. Whatever hangs on it moves to the new one.
    private bool CanBind => IsResReady() || m_ActorObj != null;

    private Transform? OrHolder(Transform? bone, bool canEmpty) => bone.OrNull() ?? (canEmpty ? null : tran);

    private void AlignBoneWithHolder(Transform model, Transform bone)
    {
        // With the model unrotated in the world, the bone's world rotation is its rotation within the model.
        model.Rotation = Quaternion.Identity;
        model.LocalPosition = Vector3.Zero;
        model.Rotation = tran.Rotation * Quaternion.Inverse(bone.Rotation);
        model.LocalPosition = -tran.ToLocal(bone.Position);
    }
}
