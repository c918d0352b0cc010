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
    private Lease<Transform> lease;

    static CActorAttachData() => App.Ended += static () =>
    {
        s_ID = 0;
        cache.Clear();
    };

    /// <summary>True when the object has been returned to its pool, destroyed or moved elsewhere without being detached.</summary>
    internal bool IsAbandoned => lease.Value is not { } attached || mParentTran is not null && attached.Parent != mParentTran;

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

        if (mTempUnBind && mAttachTran != null)
            mAttachTran.SceneObject.Active = true;
        mTempUnBind = false;
        AttachObjectInternal();
    }

    /// <summary>Places the object under the bound bone, at the offset and angles.</summary>
    public void AttachObjectInternal()
    {
        if (mAttachTran == null || mParentTran == null)
            return;
        mAttachTran.SetParent(mParentTran, keepWorld: false);
        mAttachTran.LocalPosition = mOffset;
        mAttachTran.LocalRotation = Rotations.FromEuler(mEuler);
        // Models without the attach point carry it on the holder, which may be destroyed when its actor is removed.
        if (mParentTran.SceneObject.Get<ActorInstance>() is not null)
            ObjectCommon.GetOrAddComponent<PooledModel>(mParentTran.SceneObject);
        mParentTran.SceneObject.GetAbove<PooledModel>(inactive: true)?.AddGuest(mAttachTran);
    }

    /// <summary>Hides the object under the actor root until the next <see cref="AttachObject"/>.</summary>
    public void TempUnAttach()
    {
        if (mTempUnBind)
            return;
        mTempUnBind = true;
        MoveToRoot();
        if (mAttachTran != null)
            mAttachTran.SceneObject.Active = false;
    }

    /// <summary>
    /// Ends the attachment and pools the record; the caller removes it from its list. An attached actor is removed or moved to the actor root.
    /// A plain transform stays where it is.
    /// </summary>
    public void Recycle()
    {
        if (mAttachActor != null && !IsAbandoned)
            ReleaseActor(mAttachActor);
        UnbindBone();
        lease = default;
        mParentActor = null;
        mAttachBoneIndex = NoBone;
        mAttachTran = null;
        mAttachActor = null;
        mOffset = Vector3.Zero;
        mEuler = Vector3.Zero;
        mAutoRemoveActor = false;
        mTempUnBind = false;
        cache.Push(this);
    }

    internal void Take(Transform attached)
    {
        mAttachTran = attached;
        lease = new(attached);
    }

    /// <summary>Takes a bound object off its bone. It stays active, so the animators under it keep their state.</summary>
    internal void Unbind()
    {
        if (mParentTran != null)
            MoveToRoot();
    }

    private void MoveToRoot()
    {
        UnbindBone();
        if (mAttachTran == null)
            return;
        // Keeping the world pose folds the bone's scale into the object's, which would grow with every change of look.
        Vector3 scale = mAttachTran.LocalScale;
        mAttachTran.SetParent(ActorManager.Instance.rootTran, keepWorld: true);
        mAttachTran.LocalScale = scale;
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
