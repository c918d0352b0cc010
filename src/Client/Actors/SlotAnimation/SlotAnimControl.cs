using Engine.Animation;
using Engine.Application;
using Engine.Assets;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using varn;
using static SlotAnimUtil.AnimationInfo;

namespace SlotAnimUtil;

/// <summary>
/// Plays any number of clips through the 15 states of one shared controller. It loads nothing itself: the game code loads the clips
/// and reports them with <see cref="OnLoadAnimationComplete"/> or <see cref="AddAnimation"/>.
/// </summary>
public class SlotAnimControl : StageBehaviour
{
    private static AnimationController? sharedController;

    /// <summary>The number of play requests so far, including those the component issues itself.</summary>
    [NotStored]
    public int mPlayAnimationCount;

    private readonly List<AnimationInfo> animations = [];
    private readonly Dictionary<string, AnimationEventInfo> registeredEvents = [];
    private readonly SlotAllocator slots;
    private string controllerKey = "";
    private Animator? animator;
    private OverrideController? overrides;
    private CurrentAnimation current;
    private bool isPaused;
    private bool isFirstPlay = true;
    private Action? onAllLoaded;

    static SlotAnimControl() => App.Ended += static () => sharedController = null;

    public SlotAnimControl() => slots = new SlotAllocator(animations);

    /// <summary>Invoked on the main thread with the name of the animation; see <see cref="RegisterAniEvent"/>.</summary>
    public Action<string>? AnimationEventNotify { get; set; }

    [MemberNotNullWhen(true, nameof(animator), nameof(overrides))]
    private bool IsInitialized => animator != null && overrides != null;

    /// <summary>Clears the component and takes over the animator on its object. Clip keys are "<paramref name="animController"/>/clip name".</summary>
    public void Init(string? animController, SceneObject? parentObj)
    {
        if (string.IsNullOrEmpty(animController))
        {
            Log.Error("SlotAnimControl modelName is null");
            return;
        }

        Clear();
        controllerKey = animController;
        animator = SceneObject.Get<Animator>();
        if (animator == null)
            return;
        animator.MovesRoot = false;
        if (sharedController == null && BuiltIn.Load<AnimationController>("controller1") is { } builtIn)
            sharedController = Clone(builtIn);
        if (sharedController == null)
            return;
        overrides = new OverrideController { Base = sharedController };
        animator.Controller = overrides;
    }

    /// <summary>Forgets all clips and takes the controller off the animator. The end callback is dropped without being invoked.</summary>
    public void Clear()
    {
        isFirstPlay = true;
        if (animator != null)
            animator.Controller = null;
        overrides = null;
        animations.ForEach(static info => info.Clear());
        animations.Clear();
        current.Clear();
        slots.Reset();
    }

    public void LoadAnimation(List<string>? names) => names?.ForEach(name => LoadAnimation(name));

    /// <summary>The record of a clip; a new one is marked as loading. The first clip asked for becomes the current one. Null for an empty name.</summary>
    public AnimationInfo? LoadAnimation(string? name)
    {
        if (string.IsNullOrEmpty(name))
            return null;
        if (GetAnimationInfo(name) is { } known)
        {
            SettingAniEvent(known);
            return known;
        }

        var info = new AnimationInfo { name = name, resourceName = ClipKey(controllerKey, name), loadStatus = LOAD_STATUS.LOADING };
        animations.Add(info);
        if (string.IsNullOrEmpty(current.param.name))
            PlayAnimation(PlayAnimationParameter.Default(name));
        return info;
    }

    /// <summary>Supplies a clip, which plays at the next request for it. A null clip marks the animation as failed.</summary>
    public void AddAnimation(string? name, string resourceName, MotionClip? clip)
    {
        if (string.IsNullOrEmpty(name))
            return;
        if (GetAnimationInfo(name) is not { } info)
        {
            info = new AnimationInfo { name = name, resourceName = resourceName };
            animations.Add(info);
        }

        info.SetClip(clip);
    }

    /// <summary>The callback for clips loaded through <see cref="ActorAnimRes"/>. Starts the clip if it is the current animation.</summary>
    public void OnLoadAnimationComplete(AssetRequest? resource)
    {
        IActorRes clips = ActorAnimRes.GetInstance();
        AnimationInfo? loaded = animations.Find(info => IsLoading(info) && clips.IsRequestOf(info.resourceName, resource))
            ?? animations.Find(info => info.resourceName == resource?.resKey);
        if (loaded is not null)
        {
            loaded.SetClip(clips.GetActorElement(loaded.resourceName, isClone: false) as MotionClip);
            SettingAniEvent(loaded);
            if (loaded == current.info)
                RestartCurrent();
        }

        UpdateAllAnimationLoaded();
    }

    public AnimationInfo? GetAnimationInfo(string? name)
    {
        foreach (AnimationInfo info in animations)
        {
            if (info.name == name)
                return info;
        }

        return null;
    }

    public bool IsAllAnimationLoaded() => !animations.Exists(IsLoading);

    /// <summary>Invokes the callback once, as soon as no clip is loading; that may be inside this call.</summary>
    public void SetAllAnimationLoadedCallback(Action? callback)
    {
        onAllLoaded = callback;
        UpdateAllAnimationLoaded();
    }

    public Action? GetAllAnimationLoadedCallback() => onAllLoaded;

    public void UpdateAllAnimationLoaded()
    {
        if (!IsAllAnimationLoaded())
            return;
        Action? callback = onAllLoaded;
        onAllLoaded = null;
        Callbacks.Run(callback);
    }

    /// <summary>Makes an animation the current one; if its clip is still loading, it starts when the clip is reported.</summary>
    /// <param name="param">The request.</param>
    /// <param name="playDefault">Ignores the request when there is a current animation.</param>
    public void PlayAnimation(PlayAnimationParameter param, bool playDefault = false)
    {
        if (playDefault && current.info is not null)
            return;
        mPlayAnimationCount++;
        isPaused = false;
        if (!IsInitialized || string.IsNullOrEmpty(param.name))
            return;

        float transition = 0;
        if (current.IsInvalid)
        {
            current.info = LoadAnimation(param.name);
        }
        else
        {
            if (ContinuesCurrent(param) && param.onEnd != current.param.onEnd)
                current.param.End(controllerKey, isFinished: false);
            // The end callback may have started another clip.
            if (current.IsValid && ContinuesCurrent(param))
            {
                current.param = param;
                UpdateSpeed();
                return;
            }

            transition = NormalizedTransition(param.transitionSeconds);
        }

        current.param.End(controllerKey, isFinished: false);
        // The end callback may have removed the character.
        if (!IsInitialized)
            return;
        current.param = param;
        current.info = LoadAnimation(param.name);
        if (current.info?.clip != null && SceneObject.ActiveInTree)
            StartClip(animator, overrides, current.info, transition);
    }

    public string? GetCurrentAnimationName() => current.info?.name;

    public CurrentAnimation GetCurrentAnimation() => current;

    /// <summary>The next play request also ends the pause.</summary>
    public void Pause(bool pause)
    {
        if (isPaused == pause)
            return;
        isPaused = pause;
        UpdateSpeed();
    }

    public bool IsPause() => isPaused;

    public void UpdateSpeed()
    {
        if (animator == null)
            return;
        if (isPaused)
            animator.Speed = 0;
        else if (current.info?.clip != null)
            animator.Speed = Math.Max(current.param.speed, 0);
    }

    /// <summary>Also true while the clip is loading. A looping clip counts as playing for <paramref name="loopTimes"/> rounds; 0 means forever.</summary>
    public bool IsPlaying(string? aniName, int loopTimes)
    {
        if (!IsInitialized || !animator.IsActive || current.info is not { } info || info.name != aniName)
            return false;
        if (animator.InTransition || current.IsLoading)
            return true;
        if (info.clip == null)
            return false;
        return current.IsLooping ? loopTimes <= 0 || animator.NormalizedTime < loopTimes : animator.NormalizedTime < 1;
    }

    /// <summary>Registers events, in seconds. They go onto the shared clip when it is next played, unless it has events already.</summary>
    public void RegisterAniEvent(string? aniname, float eventStartTime, float eventLoopInterval)
    {
        if (string.IsNullOrEmpty(aniname))
            return;
        registeredEvents[aniname] = new AnimationEventInfo(aniname, eventStartTime, eventLoopInterval);
        if (aniname == current.info?.name)
            SettingAniEvent(current.info);
    }

    public void SettingAniEvent(AnimationInfo? info)
    {
        if (info?.loadStatus == LOAD_STATUS.SUCCESS && info.clip != null && registeredEvents.TryGetValue(info.name, out AnimationEventInfo times))
            ClipEvents.AddRepeating(info.clip, info.name, times.eventStartTime, times.eventLoopInterval);
    }

    public void ClearAniEvent() => registeredEvents.Clear();

    /// <summary>Called by name from the clips' events.</summary>
    public void AniEventNotify(string eventName) => Callbacks.Run(AnimationEventNotify, eventName);

    /// <summary>A free slot, or the slot of the least recently played clip, which loses it. Null, with an error, when there is neither.</summary>
    public State? GetNextState() => slots.Take(current.info);

    internal static string ClipKey(string? controllerKey, string? clipName) => $"{controllerKey}/{clipName}";

    /// <summary>Resets what <see cref="Clear"/> keeps, for a model that goes back to its pool.</summary>
    internal void ForgetOwner()
    {
        Clear();
        ClearAniEvent();
        animator = null;
        AnimationEventNotify = null;
        onAllLoaded = null;
        isPaused = false;
        mPlayAnimationCount = 0;
    }

    // Deactivation has put the animator back into its default state.
    protected override void OnEnabled() => RestartCurrent();

    protected override void OnDestroyed() => Clear();

    private static bool IsLoading(AnimationInfo info) => info.loadStatus == LOAD_STATUS.LOADING;

    private void RestartCurrent()
    {
        if (!IsInitialized || current.info?.clip == null)
            return;
        // It is still the same request, so its end callback must not fire. Nor may it fade in from the default state, which holds any clip.
        PlayAnimationParameter request = current.param;
        current.param.onEnd = null;
        PlayAnimation(request with { restart = true, transitionSeconds = 0 });
        current.param.transitionSeconds = request.transitionSeconds;
    }

    private bool ContinuesCurrent(in PlayAnimationParameter param)
    {
        AnimationInfo info = current.info!;
        // AddAnimation has supplied the clip since it was requested.
        bool waitsForStart = info.clip != null && info.state is null;
        return info.name == param.name && !param.restart && !waitsForStart;
    }

    private float NormalizedTransition(float seconds)
    {
        MotionClip? clip = current.info?.clip;
        return clip != null && seconds > 0 && clip.Length > 0 ? Math.Clamp(seconds / clip.Length * current.param.speed, 0, 1) : 0;
    }

    private void StartClip(Animator target, OverrideController controller, AnimationInfo info, float transition)
    {
        bool hadSlot = info.state is not null;
        if ((info.state ??= GetNextState()) is not { } slot)
        {
            Log.Error("Animator has no state");
            return;
        }

        controller[slot.name] = info.clip;
        target.Controller = controller;
        info.accessTime = Time.Now;
        if (isFirstPlay)
        {
            isFirstPlay = false;
            target.Play(slot.hash, 0);
        }
        else
        {
            float start = current.param.playLastFrame ? 1 : 0;
            if (transition != 0 && (hadSlot || target.InTransition))
                target.CrossFade(slot.hash, transition, start);
            else
                target.Play(slot.hash, start);
            target.Advance(0);
        }

        UpdateSpeed();
    }
}
