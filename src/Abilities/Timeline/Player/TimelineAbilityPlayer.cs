using GAS.General;
using GAS.Runtime.TrackCue;

namespace GAS.Runtime;

/// <summary>Receives the targets that an ability has selected. The list is reused: copy it to keep it.</summary>
public delegate void RecordTargetSelectionDelegate(AbilitySystemComponent owner, string abilityName, List<AbilitySystemComponent?> targets);

/// <summary>Returns an ability's recorded targets during a replay. With null or an empty list, the ability selects targets as usual.</summary>
public delegate List<AbilitySystemComponent?>? GetReplayTargetsDelegate(AbilitySystemComponent owner, string abilityName);

/// <summary>Creates the game's own VFX cue, or returns null to use the default.</summary>
public delegate CueFx? InstanceCueFxOverlay(AbilitySpec abilitySpec);

/// <summary>Creates the game's own sound cue, or returns null to use the default.</summary>
public delegate CueSoundEffect? InstanceCueSoundEffectOverlay(AbilitySpec abilitySpec);

/// <summary>
/// Plays one spec's timeline at 30 frames per second times the playback speed. No frame is skipped or repeated. Exceptions from cues and
/// tasks are logged, and playback continues.
/// </summary>
public class TimelineAbilityPlayer<T> : ITimelinePlayback where T : AbstractAbility
{
    // Set by the game. As statics of a generic class, they exist once per ability type T.
    public static RecordTargetSelectionDelegate? OnTargetSelection;
    public static GetReplayTargetsDelegate? OnGetReplayTargets;
    public static InstanceCueFxOverlay? instanceCueFx;
    public static InstanceCueSoundEffectOverlay? InstanceCueSoundEffect;

    private readonly TimelineAbilitySpecT<T> abilitySpec;
    private readonly TimelineTracks tracks;
    private readonly List<AbilitySystemComponent?> targets = [];

    private int currentFrame, interruptedClips;
    private double playTotalTime;

    // Ids of the current playback and of the one being ticked. They differ if a callback restarts the ability during a tick.
    private int playbackId, tickedPlaybackId;

    static TimelineAbilityPlayer() => App.Ended += static () =>
    {
        OnTargetSelection = null;
        OnGetReplayTargets = null;
        instanceCueFx = null;
        InstanceCueSoundEffect = null;
    };

    public TimelineAbilityPlayer(TimelineAbilitySpecT<T> abilitySpec)
    {
        this.abilitySpec = abilitySpec;
        TimelineAbilityAssetBase asset =
            AbilityAsset ?? throw new ArgumentException($"The ability \"{abilitySpec.Ability.Name}\" has no timeline.", nameof(abilitySpec));
        tracks = new TimelineTracks(abilitySpec, asset, InstanceCueSoundEffect, instanceCueFx);
    }

    public bool IsPlaying { get; private set; }

    /// <summary>The ability's asset, or null if it isn't a timeline asset.</summary>
    public TimelineAbilityAssetBase? AbilityAsset => abilitySpec.Ability.DataReference as TimelineAbilityAssetBase;

    AbilitySystemComponent ITimelinePlayback.Owner => abilitySpec.Owner;

    bool ITimelinePlayback.IsStillPlaying => IsStillPlaying;

    private bool IsStillPlaying => IsPlaying && playbackId == tickedPlaybackId;

    /// <summary>Starts playback from the first frame.</summary>
    public void Play()
    {
        // Without this, the effects of clips that are still running would never be removed.
        Stop();
        playbackId++;
        IsPlaying = true;
        interruptedClips = 0;
        currentFrame = -1;
        playTotalTime = 0;
        foreach (RuntimeClipInfo clip in tracks.Clips)
        {
            if (clip is RuntimeBuffClip buff)
                buff.buffSpec = null;
        }
    }

    /// <summary>Interrupts playback and cleans up the running clips.</summary>
    public void Stop()
    {
        if (!IsPlaying)
            return;
        int stoppedId = playbackId;
        // Ending a clip may restart the ability; the nested Play then interrupts the remaining clips itself.
        while (playbackId == stoppedId && interruptedClips < tracks.ClipsToInterrupt.Length)
            Guarded.Run((clip: tracks.ClipsToInterrupt[interruptedClips++], currentFrame), static call => call.clip.Interrupt(call.currentFrame));
        if (playbackId == stoppedId)
            IsPlaying = false;
    }

    /// <summary>Advances by one engine frame. Does nothing if the speed is zero, negative or not finite.</summary>
    public void Tick(float playbackSpeed)
    {
        if (!IsPlaying || !float.IsFinite(playbackSpeed) || playbackSpeed <= 0)
            return;
        tickedPlaybackId = playbackId;
        playTotalTime += (double)Time.Delta * playbackSpeed;
        int target = (int)(playTotalTime * GASTimer.FrameRate);
        while (IsStillPlaying && currentFrame < target)
            TickFrame(++currentFrame, playbackSpeed);
        if (!IsStillPlaying || currentFrame < AbilityAsset!.FrameCount)
            return;
        // Move past the last frame. A natural end doesn't interrupt clips.
        currentFrame++;
        IsPlaying = false;
        if (!AbilityAsset.manualEndAbility)
            abilitySpec.TryEndAbility();
    }

    List<AbilitySystemComponent?> ITimelinePlayback.SelectTargets(TargetCatcherBase catcher) => SelectTargets(catcher);

    private void TickFrame(int frame, float playbackSpeed)
    {
        foreach (InstantCueMarkEvent mark in tracks.InstantCues)
        {
            if (mark.startFrame == frame && IsStillPlaying)
                Fire(mark);
        }

        foreach (ReleaseGameplayEffectMarkEvent mark in tracks.Releases)
        {
            if (mark.startFrame == frame && IsStillPlaying)
                Guarded.Run((player: this, mark), static call => call.player.Release(call.mark));
        }

        foreach (RuntimeTaskMark mark in tracks.InstantTasks)
        {
            if (mark.startFrame == frame && IsStillPlaying && mark.task != null)
                Guarded.Run(mark.task, Execute);
        }

        foreach (RuntimeClipInfo clip in tracks.Clips)
        {
            if (frame == clip.startFrame && IsStillPlaying)
                Guarded.Run((clip, player: this, playbackSpeed), static call => call.clip.Begin(call.player, call.playbackSpeed));
            if (frame >= clip.startFrame && frame <= clip.endFrame && IsStillPlaying)
                Guarded.Run((clip, frame), static call => call.clip.Tick(call.frame));
            if (frame == clip.endFrame && IsStillPlaying)
                Guarded.Run(clip, static clip => clip.End());
        }
    }

    private static void Execute(InstantAbilityTask task)
    {
        if (task.CheckUnlockConditions())
            task.OnExecute();
    }

    private void Fire(InstantCueMarkEvent mark)
    {
        if (mark.cues == null)
            return;
        foreach (GameplayCueInstant cue in mark.cues)
        {
            if (cue != null)
                Guarded.Run((cue, abilitySpec), static call => call.cue.ApplyFrom(call.abilitySpec));
        }
    }

    /// <summary>Applies a mark's effects to all of its targets, even if a reaction of the first target cancels the ability.</summary>
    private void Release(ReleaseGameplayEffectMarkEvent mark)
    {
        if (!mark.CheckUnlockConditions(abilitySpec.Owner) || mark.TargetCatcher is not { } catcher)
            return;
        SelectTargets(catcher);
        foreach (AbilitySystemComponent? target in targets)
        {
            if (target == null || target.IsDisabled)
                continue;
            int disableCount = target.DisableCount;
            foreach (GameplayEffectAsset asset in mark.gameplayEffectAssets)
            {
                // An earlier effect may have killed the target and returned it to its pool, which may even have reused it already.
                if (target == null || target.DisableCount != disableCount)
                    break;
                abilitySpec.Owner.ApplyGameplayEffectTo(GameplayEffectCache.GetOrCreate(asset), target);
            }
        }

        targets.Clear();
    }

    private List<AbilitySystemComponent?> SelectTargets(TargetCatcherBase catcher)
    {
        AbilitySystemComponent owner = abilitySpec.Owner;
        string name = abilitySpec.Ability.Name;
        catcher.Init(owner);
        if (owner.IsReplay && OnGetReplayTargets?.Invoke(owner, name) is { Count: > 0 } recorded)
        {
            targets.Clear();
            targets.AddRange(recorded);
            return targets;
        }

        catcher.CatchTargetsNonAllocSafe(abilitySpec.Target, targets);
        if (!owner.IsReplay && targets.Count > 0)
            OnTargetSelection?.Invoke(owner, name, targets);
        return targets;
    }
}
