using Engine.Animation;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Plays a model's animations by name, through its baked player when it has one and otherwise through the engine's animator.</summary>
public class CharacterAnimator
{
    /// <summary>The animation played last. Survives a change of look, so the game code can play it again.</summary>
    public string? m_CurAnimName;

    private SceneObject? model;
    private Animator? animator;
    private AnimationInstancing? bakedPlayer;
    private int currentId;
    private EAnimatorMode mode = EAnimatorMode.Animator;
    private CharacterAniEvent? events;
    private Action<string>? eventCallback;

    /// <summary>The model's event component, added on first use. Null without a model.</summary>
    public CharacterAniEvent? CharacterAnimatorEvent
    {
        get
        {
            if (events == null)
            {
                events = ObjectCommon.GetOrAddComponent<CharacterAniEvent>(model);
                events?.Init(animator);
            }

            return events;
        }
    }

    /// <summary>Takes over a model. An event callback bound on the previous model moves to the new one.</summary>
    public void InitAnimator(SceneObject? actorObj)
    {
        if (actorObj == null)
            return;
        ForgetModel();
        model = actorObj;
        bakedPlayer = actorObj.Get<AnimationInstancing>();
        if (bakedPlayer != null)
        {
            mode = EAnimatorMode.AnimationIns;
            bakedPlayer.PlayDefaultAnim();
        }
        else
        {
            animator = ModelSearch.FindShown<Animator>(actorObj);
        }

        if (eventCallback is not null)
            BindAnimEventNotify(eventCallback);
    }

    public EAnimatorMode GetAnimMode() => mode;

    public Animator? GetAnimator() => animator;

    public AnimationInstancing? GetGPUInstancing() => bakedPlayer;

    public bool IsAnimatorReady() => bakedPlayer != null || animator != null && animator.Controller != null && animator.IsActive;

    /// <summary>Plays an animation. False for an empty name or when not ready; an unknown name changes nothing and returns true.</summary>
    /// <param name="animName">The state of the animator, or the baked clip.</param>
    /// <param name="crossFade">Whether to blend from the current animation.</param>
    /// <param name="speed">The playback speed.</param>
    /// <param name="crossFadeTime">In milliseconds. The animator takes it as thousandths of the current state's length.</param>
    /// <param name="reStart">When false, the current animation only changes its speed.</param>
    /// <param name="playLastFrame">Starts at the end of the clip.</param>
    public bool PlayAnim(string? animName, bool crossFade, float speed, float crossFadeTime, bool reStart, bool playLastFrame)
    {
        if (string.IsNullOrEmpty(animName) || !IsAnimatorReady())
            return false;
        int id = NameHash.Of(animName);
        if (reStart || id != currentId || HasLeftState(id))
        {
            float? fade = crossFade ? crossFadeTime * 0.001f : null;
            float start = playLastFrame ? 1 : 0;
            bool isKnown = bakedPlayer != null ? StartBaked(bakedPlayer, animName, fade, start) : StartState(animator!, id, fade, start);
            if (!isKnown)
                return true;
        }

        SetAnimSpeed(speed);
        m_CurAnimName = animName;
        currentId = id;
        return true;
    }

    /// <summary>Whether the animation of that name hash is the current one and has run fewer than <paramref name="loopTimes"/> rounds.</summary>
    public bool IsPlaying(int aniNameID, int loopTimes)
    {
        if (!IsAnimatorReady() || aniNameID != currentId)
            return false;
        // While a skill's animation plays, the game's own still counts. Otherwise games that play "run" whenever it isn't playing would cut it off.
        return bakedPlayer != null ? bakedPlayer.IsPlaying(loopTimes) : animator!.InTransition || animator.NormalizedTime < loopTimes;
    }

    public bool IsHasAnimPlaying()
    {
        if (bakedPlayer != null)
            return bakedPlayer.IsPlayingEx();
        return animator != null && (animator.InTransition || animator.IsLooping || animator.NormalizedTime < 1);
    }

    public void SetAnimSpeed(float speed)
    {
        if (bakedPlayer != null)
            bakedPlayer.speed = speed;
        else if (animator != null)
            animator.Speed = speed;
    }

    /// <summary>Replaces the callback for animation events. Does nothing without a model.</summary>
    public void BindAnimEventNotify(Action<string>? callback)
    {
        if (CharacterAnimatorEvent is not { } component)
            return;
        component.AnimationEventNotify = callback;
        eventCallback = callback;
    }

    /// <inheritdoc cref="CharacterAniEvent.RegisterAniEvent"/>
    public void RegisterAnimEvent(string? aniname, float eventStartTime, float eventLoopInterval) =>
        CharacterAnimatorEvent?.RegisterAniEvent(aniname, eventStartTime, eventLoopInterval);

    public void ClearAniEvent()
    {
        eventCallback = null;
        CharacterAnimatorEvent?.ClearAniEvent();
    }

    public void Clear()
    {
        ForgetModel();
        m_CurAnimName = null;
        eventCallback = null;
    }

    /// <summary>Drops every reference into a model that has gone back to its pool.</summary>
    internal void ForgetModel()
    {
        model = null;
        animator = null;
        bakedPlayer = null;
        events = null;
        currentId = 0;
        mode = EAnimatorMode.Animator;
    }

    /// <summary>Binds the baked bone of an attach point; null when the model has no such bone.</summary>
    internal Transform? BindBakedBone(int index) => bakedPlayer != null ? bakedPlayer.BindBone(bakedPlayer.GetBoneNameByIdx(index)) : null;

    private static bool StartBaked(AnimationInstancing player, string name, float? fadeSeconds, float start)
    {
        if (player.GetClip(name) is null)
            return false;
        if (fadeSeconds is { } seconds)
            player.CrossFade(name, seconds, start);
        else
            player.Play(name, start);
        return true;
    }

    private static bool StartState(Animator target, int state, float? fadeFraction, float start)
    {
        if (!target.HasState(state))
            return false;
        if (fadeFraction is { } fraction)
            target.CrossFade(state, fraction, start);
        else
            target.Play(state, start);
        target.Advance(0);
        return true;
    }

    // Hiding a model puts its animator back into the default state.
    private bool HasLeftState(int state) => animator != null && !animator.InTransition && animator.State != state;
}
