using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>One model in the scene. The component sits on an empty holder object, and the built model becomes the holder's child.</summary>
public partial class ActorInstance : StageBehaviour, IModelCommonBase
{
    /// <summary>Filled by the game code: removes the effects it has placed on an actor.</summary>
    public static Action<ActorInstance>? s_ClearActorFxFunc;

    /// <summary>For the game code; the client raises neither this nor <see cref="onTriggerExit"/>.</summary>
    [NotStored]
    public HandleTriggerEvent? onTriggerEnter;
    [NotStored]
    public HandleTriggerEvent? onTriggerExit;

    protected CharacterAnimator? m_CharacterAnimator;
    protected CharacterBoneInfo? m_BoneInfo;
    protected SceneObject? m_ActorObj;
    protected EActorResState m_ResState;
    protected bool m_IsLoaded = true;
    protected bool m_UseFake;

    private float baseScale = 1;
    private float tempScale = 1;
    private Action? onLoaded, onLoadFailed;

    static ActorInstance() => App.Ended += static () => s_ClearActorFxFunc = null;

    public ActorInstance() => Attachments = new AttachmentList(this);

    public delegate void HandleTriggerEvent();

    public delegate void ResourceLoadedCallBack(ActorInstance instance);

    /// <summary>An id for the game code's own use.</summary>
    public int entityId { get; set; }

    /// <summary>A fake instance counts as ready but shows no model.</summary>
    public bool useFake => m_UseFake;

    /// <summary>The holder's transform.</summary>
    public Transform tran => Transform;

    /// <summary>The holder.</summary>
    public SceneObject root => SceneObject;

    public bool loadFailed => m_ResState == EActorResState.State_Failed;

    public bool loadSuccessed => m_ResState == EActorResState.State_Loaded;

    public virtual bool IsVisible => true;

    public virtual Transform GetTran() => tran;

    public virtual CharacterAnimator? GetAnimator() => m_CharacterAnimator;

    public virtual EActorType GetInstanceType() => EActorType.Type_Count;

    public virtual EAnimatorMode GetAnimMode() => EAnimatorMode.None;

    public virtual void ChangeUseFake(bool use_fake) => m_UseFake = use_fake;

    /// <summary>Called by the assembler once its resources have loaded or failed.</summary>
    public virtual void Generate() { }

    public bool IsResReady() => m_UseFake || m_IsLoaded && m_ActorObj != null;

    /// <summary>Invokes the callback once, on the main thread, when the instance is ready: inside this call if it is now. Exceptions are logged.</summary>
    public bool AddLoadedCallBack(Action? callback)
    {
        if (callback is null)
            return false;
        onLoaded += callback;
        LoadsuccessCallBack();
        return true;
    }

    /// <summary>Invokes the callback once when a build yields no model: inside this call if the last one has failed. Exceptions are logged.</summary>
    public void AddLoadedFailCallBack(Action? callback)
    {
        if (callback is null)
            return;
        onLoadFailed += callback;
        LoadFailCallBack();
    }

    public bool LoadsuccessCallBack()
    {
        if (!IsResReady())
            return false;
        Callbacks.RunOnce(ref onLoaded);
        return true;
    }

    public void LoadFailCallBack()
    {
        if (loadFailed)
            Callbacks.RunOnce(ref onLoadFailed);
    }

    /// <summary>Sets the model's scale, which also applies to later looks.</summary>
    public void SetScale(float scale)
    {
        baseScale = scale;
        ApplyScale();
    }

    /// <summary>Sets the local scale of the current model only.</summary>
    public void SetScale(Vector3 scale)
    {
        if (m_ActorObj != null)
            m_ActorObj.Transform.LocalScale = scale;
    }

    /// <summary>Sets a second factor on top of <see cref="SetScale(float)"/>.</summary>
    public void SetTempAddScale(float scale)
    {
        tempScale = scale;
        ApplyScale();
    }

    public float GetScale() => baseScale * tempScale;

    /// <summary>Puts the model back at the holder's origin and resets the holder's scale.</summary>
    public void Reset()
    {
        if (m_ActorObj != null)
            ResetLocalPose(m_ActorObj.Transform);
        tran.LocalScale = Vector3.One;
    }

    public virtual void MoveTo(Vector3 pos) { }

    public virtual void AngleRotation(Quaternion targetRotation, float t = 0) { }

    public virtual bool SetControllerBound(Vector3 center, float radius, float height) => true;

    public virtual bool ChangePartColor(EActorElementType elementType, Color[]? colors) => false;

    /// <inheritdoc cref="CharacterAnimator.PlayAnim"/>
    public virtual bool PlayAnim(
        string? animName, bool crossFade = false, float speed = 1, float crossFadeTime = 0, bool reStart = false, bool playLastFrame = false) => false;

    /// <inheritdoc cref="CharacterAnimator.IsPlaying"/>
    public virtual bool isPlaying(int aniNameID, int loopTimes = 1) => false;

    public virtual void SetAnimSpeed(float speed) { }

    /// <inheritdoc cref="CharacterAnimator.BindAnimEventNotify"/>
    public virtual void BindAnimationEventNotify(Action<string>? callback) { }

    /// <inheritdoc cref="CharacterAniEvent.RegisterAniEvent"/>
    public virtual void RegisterAniEvent(string? aniname, float eventStartTime, float eventLoopInterval) { }

    public virtual void ClearAniEvent() { }

    public void ClearActorFx() => Callbacks.Run(s_ClearActorFxFunc, this);

    /// <summary>Releases the model and the attachments, and drops pending callbacks without invoking them.</summary>
    public virtual void Clear()
    {
        entityId = 0;
        baseScale = 1;
        tempScale = 1;
        ForgetSelfOffset();
        m_ActorObj = null;
        m_ResState = EActorResState.State_None;
        m_BoneInfo = null;
        m_UseFake = false;
        m_IsLoaded = true;
        UnAttachAll();
        onLoaded = null;
        onLoadFailed = null;
        onTriggerEnter = null;
        onTriggerExit = null;
    }

    protected override void OnDestroyed() => Clear();

    /// <summary>Parents a new model under the holder, at its origin and on its layer.</summary>
    private protected void PlaceModel(SceneObject model)
    {
        model.Layer = root.Layer;
        model.Transform.SetParent(tran, keepWorld: false);
        ResetLocalPose(model.Transform);
        ApplyScale();
    }

    private static void ResetLocalPose(Transform transform)
    {
        transform.LocalPosition = Vector3.Zero;
        transform.LocalRotation = Quaternion.Identity;
    }

    private void ApplyScale() => SetScale(new Vector3(GetScale()));
}
