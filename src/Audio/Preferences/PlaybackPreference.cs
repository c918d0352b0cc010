namespace Tovin.NuvoAudio.Runtime;

/// <summary>The settings of one play. Reading a fade consumes its one-shot override, so always use the player's own field, never a copy.</summary>
public struct PlaybackPreference
{
    /// <summary>A time of <see cref="AudioOutput.Clock"/>; 0 for none.</summary>
    public double ScheduledStartTime, ScheduledEndTime;

    /// <summary>The time of <see cref="AudioOutput.Clock"/> at which a successor takes over from its predecessor.</summary>
    internal double SeamTime;

    private const int ClipsWithEnding = 3;

    private Vector3? position;
    private Lease<Transform>? followTarget;
    private FadeData fadeInData, fadeOutData;
    private int contextValue;

    public PlaybackPreference(IAudioEntity entity)
    {
        Entity = entity;
        position = Utility.GloballyPlayedPosition;
        fadeInData = new FadeData(entity.GetFadeInEase(), SoundManager.FadeInEase);
        fadeOutData = new FadeData(entity.GetFadeOutEase(), SoundManager.FadeOutEase);
        ChainedModeStage = IsChainedMode() ? PlaybackStage.Start : PlaybackStage.None;
    }

    public PlaybackPreference(IAudioEntity entity, Vector3 position) : this(entity) => this.position = position;

    public PlaybackPreference(IAudioEntity entity, Transform? followTarget) : this(entity) =>
        this.followTarget = followTarget is null ? null : new(followTarget);

    /// <summary>Null for an idle player.</summary>
    public IAudioEntity? Entity { get; }

    /// <summary><see cref="Utility.GloballyPlayedPosition"/> for a play without a fixed position, including one that follows a target.</summary>
    public readonly Vector3 Position => position ?? Utility.GloballyPlayedPosition;

    public PlaybackStage ChainedModeStage
    {
        readonly get => (PlaybackStage)contextValue;
        set => contextValue = (int)value;
    }

    /// <summary>A chained sound has an ending only with a third clip.</summary>
    internal readonly bool HasEndingClip => Entity is not AudioEntity entity || entity.Clips?.Length >= ClipsWithEnding;

    /// <summary>The play followed a target that has since been destroyed or returned to its pool.</summary>
    internal readonly bool HasLostTarget => followTarget is { Value: null };

    public readonly bool HasFollowTarget([NotNullWhen(true)] out Transform? target)
    {
        target = followTarget?.Value;
        return target is not null;
    }

    public readonly bool HasSpecifiedPosition(out Vector3 position)
    {
        position = this.position.GetValueOrDefault();
        return !Utility.IsPlayedGlobally(Position);
    }

    public bool HasFadeIn(float clipFade, out float fadeIn, out Ease ease) => HasFade(ref fadeInData, clipFade, SoundManager.FadeInEase, out fadeIn, out ease);

    public bool HasFadeOut(float clipFade, out float fadeOut, out Ease ease) =>
        HasFade(ref fadeOutData, clipFade, SoundManager.FadeOutEase, out fadeOut, out ease);

    public PlaybackPreference SetNextFadeIn(float fadeTime)
    {
        fadeInData.Next = fadeTime;
        return this;
    }

    public PlaybackPreference SetNextFadeOut(float fadeTime)
    {
        fadeOutData.Next = fadeTime;
        return this;
    }

    public void SetFadeInEase(Ease ease) => fadeInData.SetEase(ease);

    public void SetFadeOutEase(Ease ease) => fadeOutData.SetEase(ease);

    /// <summary>Makes the transition time of a seamless loop the standing fade in both directions.</summary>
    public void ApplySeamlessFade()
    {
        if (Entity == null || !Entity.HasLoop(out LoopType loopType, out float transitionTime) || loopType != LoopType.SeamlessLoop)
            return;
        fadeInData.Base = transitionTime;
        fadeOutData.Base = transitionTime;
    }

    public readonly INuvoAudioClip? PickNewClip() => Entity?.PickNewClip(contextValue);

    public void SetVelocity(int velocity)
    {
        if (Entity?.PlayMode == MulticlipsPlayMode.Velocity)
            contextValue = velocity;
        else
            Log.Error($"Cannot set velocity on [{Entity}] because it's not using VelocityPlayMode. (current : {Entity?.PlayMode})");
    }

    public readonly bool IsLoop(LoopType loopType) => Entity?.IsLoop(loopType) ?? false;

    public readonly bool IsChainedMode() => Entity?.PlayMode == MulticlipsPlayMode.Chained;

    public readonly bool CanLoopIfIsChainedMode() => !IsChainedMode() || ChainedModeStage == PlaybackStage.Loop;

    public readonly bool CanHandoverToLoop() =>
        (IsChainedMode() && ChainedModeStage == PlaybackStage.Start) || (CanLoopIfIsChainedMode() && IsLoop(LoopType.SeamlessLoop));

    public readonly bool CanHandoverToEnd() =>
        IsChainedMode() && (ChainedModeStage == PlaybackStage.Start || (ChainedModeStage == PlaybackStage.Loop && HasEndingClip));

    /// <summary>Replaces the follow target with a fixed position.</summary>
    internal void StayAt(Vector3 place)
    {
        followTarget = null;
        position = place;
    }

    private static bool HasFade(ref FadeData data, float clipFade, Ease clipEase, out float fade, out Ease ease)
    {
        if (!data.TryGetOrConsumeOverride(out fade, out ease))
        {
            fade = clipFade;
            ease = clipEase;
        }

        return fade > 0;
    }
}
