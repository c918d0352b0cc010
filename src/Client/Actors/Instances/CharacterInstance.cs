using Engine.Physics;
using Engine.Scene;
using QUON.Resource;

namespace QUON.Common;

/// <summary>A character: builds its look from a descriptor and animates it. Get one from <see cref="ActorManager"/> and return it there.</summary>
public partial class CharacterInstance : ActorInstance
{
    /// <summary>The assembler of the latest look. Every change of look makes a new one; null while a fake instance has not started loading.</summary>
    [NotStored]
    public ActorAssemble? mActorAssemble;

    protected ActorResDataBase? mActorResData;
    /// <summary>The assembler of the model that stays on screen while a new look loads.</summary>
    protected ActorAssemble? mOldActorAssemble;

    private readonly CharacterAnimator animator = new();

    public CharacterInstance() => m_CharacterAnimator = animator;

    /// <summary>The holder's collision capsule, added on first use.</summary>
    public Shape3D Controller
    {
        get
        {
            if (root.Get<Shape3D>() is { } present)
                return present;
            var added = root.Add<Shape3D>();
            added.Kind = ShapeKind.Capsule;
            return added;
        }
    }

    public override bool IsVisible => mActorAssemble is { IsVisible: true };

    private bool UsesSlotAnimation => mActorAssemble is { m_IsUseDynamicAnim: true };

    public override EActorType GetInstanceType() => EActorType.Character_Type;

    public override EAnimatorMode GetAnimMode() => animator.GetAnimMode();

    /// <summary>Sets the look and, unless fake, starts loading it. False for a null descriptor.</summary>
    public bool Create(ActorResDataBase? actorResData, bool use_fake = false)
    {
        if (actorResData is null)
            return false;
        mActorResData = actorResData;
        m_UseFake = use_fake;
        if (!use_fake)
            LoadInternal();
        return true;
    }

    /// <summary>Starts building the stored descriptor.</summary>
    /// <exception cref="InvalidOperationException">The descriptor names no assembler.</exception>
    public void LoadInternal()
    {
        if (mActorResData is null)
            return;
        ActorAssembleMgr.Instance.AddActorCreator(mActorAssemble);
        mActorAssemble ??= ActorAssembleMgr.Instance.GetIncRes(mActorResData.assembleType, mActorResData.resPriority)
            ?? throw new InvalidOperationException($"A character can't be built from a descriptor of type {mActorResData.assembleType}.");
        m_IsLoaded = false;
        // A failure callback added for this build must not fire for the previous one.
        if (loadFailed)
            m_ResState = EActorResState.State_None;
        mActorAssemble.Create(mActorResData, root, Generate);
    }

    /// <summary>Fake hides the model; real shows it again, or starts loading it.</summary>
    public override void ChangeUseFake(bool use_fake)
    {
        base.ChangeUseFake(use_fake);
        if (use_fake)
            ObjectCommon.SetActive(m_ActorObj, active: false);
        else if (mActorAssemble is not null && m_ActorObj != null)
            m_ActorObj.Active = true;
        else
            LoadInternal();
    }

    /// <summary>
    /// Changes the look. The current model stays until the new build completes, and is removed even if that fails.
    /// Attachments and shader parameters carry over; the animation has to be played again.
    /// </summary>
    public void ChangeAllElement(ActorResDataBase? actorResData)
    {
        mActorResData = actorResData;
        if (ActorAssembleMgr.Instance.IsWaitLoading(mActorAssemble))
        {
            ReleaseAssemble(ref mActorAssemble);
        }
        else if (mActorAssemble is not null)
        {
            ReleaseOldAssemble();
            mOldActorAssemble = mActorAssemble;
            mActorAssemble = null;
        }

        if (!m_UseFake)
            LoadInternal();
    }

    public override void Generate()
    {
        Attachments.UnbindAll();
        ReleaseOldAssemble();
        animator.ForgetModel();
        m_ActorObj = mActorAssemble?.Generate(root);
        m_BoneInfo = m_ActorObj?.Get<CharacterBoneInfo>();
        if (m_ActorObj == null)
        {
            TempUnAttachAll();
            m_ResState = EActorResState.State_Failed;
            LoadFailCallBack();
            return;
        }

        m_ActorObj.Active = !m_UseFake;
        SetRendersLayer(root.Layer);
        PlaceModel(m_ActorObj);
        animator.InitAnimator(m_ActorObj);
        if (GetAnimMode() == EAnimatorMode.AnimationIns)
            InitMaterProperty();
        m_ResState = EActorResState.State_Loaded;
        m_IsLoaded = true;
        SelfOffMove();
        DelayAttach();
        SetCurShaderParam();
        LoadsuccessCallBack();
    }

    public override void MoveTo(Vector3 pos) => tran.Position = pos;

    /// <summary>Interpolates from the target towards the current local rotation: 0 takes the target, 1 changes nothing.</summary>
    public override void AngleRotation(Quaternion targetRotation, float t = 0) =>
        tran.LocalRotation = t == 0 ? targetRotation : Quaternion.Slerp(targetRotation, tran.LocalRotation, Math.Clamp(t, 0, 1));

    /// <summary>Sizes the <see cref="Controller"/>. False unless radius and height are positive.</summary>
    public override bool SetControllerBound(Vector3 center, float radius, float height)
    {
        if (!(radius > 0 && height > 0) || this == null)
            return false;
        Shape3D capsule = Controller;
        capsule.Center = center;
        capsule.Radius = radius;
        capsule.Height = height;
        return true;
    }

    public override bool PlayAnim(
        string? animName, bool crossFade = false, float speed = 1, float crossFadeTime = 0, bool reStart = false, bool playLastFrame = false) =>
        !m_UseFake && (UsesSlotAnimation || animator.PlayAnim(animName, crossFade, speed, crossFadeTime, reStart, playLastFrame));

    public override bool isPlaying(int aniNameID, int loopTimes = 1) => !m_UseFake && animator.IsPlaying(aniNameID, loopTimes);

    public override void SetAnimSpeed(float speed) => animator.SetAnimSpeed(speed);

    public override void BindAnimationEventNotify(Action<string>? callback)
    {
        if (!UsesSlotAnimation)
            animator.BindAnimEventNotify(callback);
    }

    public override void RegisterAniEvent(string? aniname, float eventStartTime, float eventLoopInterval)
    {
        if (!string.IsNullOrEmpty(aniname) && !UsesSlotAnimation)
            animator.RegisterAnimEvent(aniname, eventStartTime, eventLoopInterval);
    }

    public override void ClearAniEvent() => animator.ClearAniEvent();

    public override void Clear()
    {
        base.Clear();
        ReleaseOldAssemble();
        RecycleShaderParams();
        ReleaseAssemble(ref mActorAssemble);
        animator.Clear();
    }

    private protected static void ReleaseAssemble(ref ActorAssemble? assemble)
    {
        ActorAssemble? released = assemble;
        assemble = null;
        ActorAssembleMgr.Instance.RemoveActorCreator(released);
    }

    private void ReleaseOldAssemble()
    {
        if (mOldActorAssemble is not null)
            RevertOldAssemble();
        ReleaseAssemble(ref mOldActorAssemble);
    }
}
