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

    private int currentFrame;
    private double playTotalTime;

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

    /// <summary>Starts playback from the first frame.</summary>
    public void Play()
    {
        IsPlaying = true;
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
        IsPlaying = false;
        foreach (RuntimeClipInfo clip in tracks.ClipsToInterrupt)
            Callbacks.Run(static call => call.clip.Interrupt(call.currentFrame), (clip, currentFrame));
    }

    /// <summary>Advances by one engine frame. Does nothing if the speed is zero, negative or not finite.</summary>
    public void Tick(float playbackSpeed)
    {
        if (!IsPlaying || !float.IsFinite(playbackSpeed) || playbackSpeed <= 0)
            return;
        playTotalTime += (double)Time.Delta * playbackSpeed;
        // An event may stop or restart the timeline.
        while (IsPlaying && currentFrame < (int)(playTotalTime * GASTimer.FrameRate))
            TickFrame(++currentFrame, playbackSpeed);
        if (!IsPlaying || currentFrame < AbilityAsset!.FrameCount)
            return;
        // A natural end doesn't interrupt clips.
        IsPlaying = false;
        if (!AbilityAsset.manualEndAbility)
            abilitySpec.TryEndAbility();
    }

    bool ITimelinePlayback.IsAt(int frame) => IsAt(frame);

    ScratchCopy<AbilitySystemComponent?> ITimelinePlayback.SelectTargets(TargetCatcherBase catcher) => SelectTargets(catcher);

    private bool IsAt(int frame) => IsPlaying && currentFrame == frame;

    private void TickFrame(int frame, float playbackSpeed)
    {
        foreach (InstantCueMarkEvent mark in tracks.InstantCues)
        {
            if (mark.startFrame == frame && IsAt(frame))
                Fire(mark);
        }

        foreach (ReleaseGameplayEffectMarkEvent mark in tracks.Releases)
        {
            if (mark.startFrame == frame && IsAt(frame))
                Callbacks.Run(static call => call.player.Release(call.mark), (player: this, mark));
        }

        foreach (RuntimeTaskMark mark in tracks.InstantTasks)
        {
            if (mark.startFrame == frame && IsAt(frame) && mark.task != null)
                Callbacks.Run(Execute, mark.task);
        }

        foreach (RuntimeClipInfo clip in tracks.Clips)
        {
            if (frame == clip.startFrame && IsAt(frame))
                Callbacks.Run(static call => call.clip.Begin(call.player, call.playbackSpeed), (clip, player: this, playbackSpeed));
            if (frame >= clip.startFrame && frame <= clip.endFrame && IsAt(frame))
                Callbacks.Run(static call => call.clip.Tick(call.frame), (clip, frame));
            if (frame == clip.endFrame && IsAt(frame))
                Callbacks.Run(static clip => clip.End(), clip);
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
                Callbacks.Run(static call => call.cue.ApplyFrom(call.abilitySpec), (cue, abilitySpec));
        }
    }

    /// <summary>Applies a mark's effects to all of its targets, even if a reaction of the first target cancels the ability.</summary>
    private void Release(ReleaseGameplayEffectMarkEvent mark)
    {
        if (!mark.CheckUnlockConditions(abilitySpec.Owner) || mark.TargetCatcher is not { } catcher)
            return;
        using ScratchCopy<AbilitySystemComponent?> selected = SelectTargets(catcher);
        foreach (AbilitySystemComponent? target in selected)
        {
            int life = target!.LifeNumber;
            foreach (GameplayEffectAsset asset in mark.gameplayEffectAssets)
            {
                // An earlier effect may have killed the target and returned it to its pool, which may even have reused it already.
                if (target.LifeNumber != life)
                    break;
                Callbacks.Run(static call => call.Owner.ApplyGameplayEffectTo(GameplayEffectCache.GetOrCreate(call.asset), call.target),
                    (abilitySpec.Owner, asset, target));
            }
        }
    }

    /// <summary>Selects the entities that are switched on. The caller disposes the list.</summary>
    private ScratchCopy<AbilitySystemComponent?> SelectTargets(TargetCatcherBase catcher)
    {
        FindTargets(catcher);
        targets.RemoveAll(static target => target == null || target.IsDisabled);
        var selected = new ScratchCopy<AbilitySystemComponent?>(targets);
        targets.Clear();
        return selected;
    }

    private void FindTargets(TargetCatcherBase catcher)
    {
        AbilitySystemComponent owner = abilitySpec.Owner;
        string name = abilitySpec.Ability.Name;
        catcher.Init(owner);
        targets.Clear();
        if (owner.IsReplay)
            Callbacks.Run(OnGetReplayTargets, (owner, name, targets), static (recall, call) => call.targets.AddRange(recall(call.owner, call.name) ?? []));
        if (targets.Count > 0)
            return;
        catcher.CatchTargetsNonAllocSafe(abilitySpec.AimedTarget, targets);
        if (!owner.IsReplay && targets.Count > 0)
            Callbacks.Run(OnTargetSelection, (owner, name, targets), static (record, call) => record(call.owner, call.name, call.targets));
    }
}
