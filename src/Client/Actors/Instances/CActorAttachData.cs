using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>One attachment: which object hangs on which bone of which model. Records are pooled; don't keep one after it has been recycled.</summary>
public class CActorAttachData
{
    public const int UN_VALID_ID = -1;

    private const int NoBone = -1;

    /// <summary>The last id handed out.</summary>
    internal static int s_ID;

    private static readonly Stack<CActorAttachData> cache = [];
    // Like an actor, a plain transform can be attached to only one model at a time.
    private static readonly Dictionary<Transform, CActorAttachData> plainAttachments = [];

    public int ID;
    public IModelCommonBase? mParentActor;
    /// <summary>The bone that the object is parented to; null while unbound.</summary>
    public Transform? mParentTran;
    public int mAttachBoneIndex = NoBone;
    public Transform? mAttachTran;
    /// <summary>Null when a plain transform is attached.</summary>
    public ActorInstance? mAttachActor;
    public Vector3 mOffset;
    /// <summary>The local rotation in degrees.</summary>
    public Vector3 mEuler;
    /// <summary>Whether the attached actor is removed when the attachment ends.</summary>
    public bool mAutoRemoveActor;
    public bool mTempUnBind;

    private AnimationInstancing? bakedPlayer;
    private string? bakedBoneName;
    // Parking keeps the world pose, which folds the bone's scale into the object's; without this it would compound with every rebind.
    private Vector3? scaleOnBone;
    private AttachmentList? list;
    private Lease<Transform> lease;
    // If the object has another parent, someone else has moved it.
    private Transform? expectedParent;

    static CActorAttachData() => App.Ended += static () =>
    {
        s_ID = 0;
        cache.Clear();
        plainAttachments.Clear();
    };

    /// <summary>True when the owner of a plain transform has moved, returned or destroyed it without detaching it, as happens to effects that expire.</summary>
    internal bool IsAbandoned => mAttachActor is null && (lease.Value is not { } attached || attached.Parent != expectedParent);

    /// <summary>A blank record with a new id, which is never <see cref="UN_VALID_ID"/>.</summary>
    public static CActorAttachData Rent()
    {
        if (!cache.TryPop(out CActorAttachData? record))
            record = new CActorAttachData();
        if (unchecked(++s_ID) == UN_VALID_ID)
            s_ID = 0;
        record.ID = s_ID;
        return record;
    }

    /// <summary>Registers this new record as the plain transform's attachment, and ends the previous one.</summary>
    internal void Take(Transform attached, AttachmentList owner)
    {
        if (plainAttachments.TryGetValue(attached, out CActorAttachData? previous) && !previous.IsAbandoned)
            TakeOver(previous);
        previous?.list?.Remove(previous);
        plainAttachments[attached] = this;
        list = owner;
        lease = new(attached);
        expectedParent = attached.Parent;
    }

    /// <summary>Binds the record to its bone, unless it is bound already.</summary>
    public void AttachObject()
    {
        if (mParentActor is null || mParentTran != null || mAttachBoneIndex == NoBone)
            return;
        mParentTran = BindBone(mParentActor);
        if (mParentTran == null)
        {
            Log.Error("找不到挂点Transform !!!!");
            return;
        }

        if (mAttachTran != null && mParentTran.IsBelow(mAttachTran))
        {
            Log.Error($"{mAttachTran.Name} can't be attached to {mParentTran.Name}, which is a part of it.", mAttachTran);
            UnbindBone();
            return;
        }

        bool wasHidden = mTempUnBind;
        mTempUnBind = false;
        AttachObjectInternal();
        if (wasHidden && mAttachTran != null)
            mAttachTran.SceneObject.Active = true;
    }

    /// <summary>Places the object under the bound bone, at the offset and angles.</summary>
    public void AttachObjectInternal()
    {
        if (mAttachTran == null || mParentTran == null)
            return;
        mAttachTran.LocalPosition = mOffset;
        mAttachTran.LocalRotation = Rotations.FromEuler(mEuler);
        if (scaleOnBone is { } scale)
            mAttachTran.LocalScale = scale;
        scaleOnBone = null;
        // Last, since it can run the object's hooks.
        expectedParent = mParentTran;
        expectedParent.SceneObject.GetAbove<PooledModel>(inactive: true)?.AddGuest(mAttachTran);
        mAttachTran.SetParent(expectedParent, keepWorld: false);
    }

    /// <summary>Parks the object, hidden, under the actor root until the next <see cref="AttachObject"/>.</summary>
    public void TempUnAttach()
    {
        if (mTempUnBind)
            return;
        mTempUnBind = true;
        Park();
        if (mAttachTran != null)
            mAttachTran.SceneObject.Active = false;
    }

    /// <summary>
    /// Ends the attachment and pools the record; the caller removes it from its list. An attached actor is removed or moved to the actor root.
    /// A plain transform stays where it is.
    /// </summary>
    public void Recycle()
    {
        mAttachActor?.AttachedTo = null;
        if (mAttachActor != null)
            ReleaseActor(mAttachActor);
        UnbindBone();
        if (mAttachTran is not null && plainAttachments.GetValueOrDefault(mAttachTran) == this)
            plainAttachments.Remove(mAttachTran);
        list = null;
        lease = default;
        expectedParent = null;
        mParentActor = null;
        mAttachBoneIndex = NoBone;
        mAttachTran = null;
        mAttachActor = null;
        mOffset = Vector3.Zero;
        mEuler = Vector3.Zero;
        mAutoRemoveActor = false;
        mTempUnBind = false;
        scaleOnBone = null;
        cache.Push(this);
    }

    /// <summary>Unbinds the record and moves the object under the actor root. It stays active, so the animators under it keep their state.</summary>
    internal void Park()
    {
        UnbindBone();
        if (mAttachTran == null)
            return;
        scaleOnBone ??= mAttachTran.LocalScale;
        expectedParent = ActorManager.Instance.rootTran;
        mAttachTran.SetParent(expectedParent, keepWorld: true);
    }

    /// <summary>Takes the object off the model of another record at once: this one may not be bound until much later.</summary>
    internal void TakeOver(CActorAttachData previous)
    {
        previous.Park();
        scaleOnBone = previous.scaleOnBone;
        mTempUnBind = previous.mTempUnBind;
    }

    private Transform? BindBone(IModelCommonBase parent)
    {
        if (parent.GetAnimator() is not { } animator || animator.GetAnimMode() != EAnimatorMode.AnimationIns)
            return parent.GetBoneByIndex(mAttachBoneIndex, canEmpty: false);
        bakedPlayer = animator.GetGPUInstancing();
        if (bakedPlayer == null)
            return null;
        bakedBoneName = bakedPlayer.GetBoneNameByIdx(mAttachBoneIndex);
        return bakedPlayer.BindBone(bakedBoneName) ?? parent.GetTran();
    }

    private void UnbindBone()
    {
        if (bakedPlayer != null)
            bakedPlayer.UnBindBone(bakedBoneName);
        bakedPlayer = null;
        bakedBoneName = null;
        mParentTran = null;
    }

    private void ReleaseActor(ActorInstance actor)
    {
        if (mAutoRemoveActor)
        {
            ActorManager.Instance.RemoveInstance(actor);
            return;
        }

        // Reset comes last because reparenting changes the local scale.
        ActorManager.Instance.AddToRoot(actor);
        actor.ForgetSelfOffset();
        actor.Reset();
    }
}
