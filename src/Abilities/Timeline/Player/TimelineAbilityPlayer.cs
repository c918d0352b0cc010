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

    private const int MaxFramesPerTick = 3600;

    private readonly TimelineAbilitySpecT<T> abilitySpec;
    private readonly TimelineTracks tracks;
    private readonly List<AbilitySystemComponent?> targets = [];
    private readonly List<EntityLife> liveTargets = [];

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
            Callbacks.Run(static call => call.clip.Interrupt(call.currentFrame), (clip: tracks.ClipsToInterrupt[interruptedClips++], currentFrame));
        if (playbackId == stoppedId)
            (IsPlaying, currentFrame) = (false, -1);
    }

    /// <summary>Advances by one engine frame. Does nothing if the speed is zero, negative or not finite.</summary>
    public void Tick(float playbackSpeed)
    {
        if (!IsPlaying || !float.IsFinite(playbackSpeed) || playbackSpeed <= 0)
            return;
        tickedPlaybackId = playbackId;
        playTotalTime += (double)Time.Delta * playbackSpeed;
        // A long frame also runs the events behind the ability's end, but an absurd speed must not make it run forever.
        int end = Math.Max(AbilityAsset!.FrameCount, tracks.LastFrame);
        int target = Math.Min((int)Math.Min(playTotalTime * GASTimer.FrameRate, end), currentFrame + MaxFramesPerTick);
        while (IsStillPlaying && currentFrame < target)
            TickFrame(++currentFrame, playbackSpeed);
        if (!IsStillPlaying || currentFrame < AbilityAsset.FrameCount)
            return;
        // Move past the last frame. A natural end doesn't interrupt clips.
        currentFrame++;
        IsPlaying = false;
        if (!AbilityAsset.manualEndAbility)
            abilitySpec.TryEndAbility();
    }

    /// <summary>Ends the cues whose clips are longer than the timeline. Its natural end leaves them playing.</summary>
    internal void EndLeftovers()
    {
        foreach (RuntimeClipInfo clip in tracks.Clips)
        {
            if (!IsPlaying && clip.IsCue && clip.startFrame < currentFrame && clip.endFrame >= currentFrame)
                Callbacks.Run(static clip => clip.End(), clip);
        }

        if (!IsPlaying)
            currentFrame = -1;
    }

    /// <summary>Releases what the clips created in advance.</summary>
    internal void Discard()
    {
        foreach (RuntimeClipInfo clip in tracks.Clips)
            Callbacks.Run(static clip => clip.Discard(), clip);
    }

    ScratchCopy<EntityLife> ITimelinePlayback.SelectTargets(TargetCatcherBase catcher) => SelectTargets(catcher);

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
                Callbacks.Run(static call => call.player.Release(call.mark), (player: this, mark));
        }

        foreach (RuntimeTaskMark mark in tracks.InstantTasks)
        {
            if (mark.startFrame == frame && IsStillPlaying && mark.task != null)
                Callbacks.Run(Execute, mark.task);
        }

        foreach (RuntimeClipInfo clip in tracks.Clips)
        {
            if (frame == clip.startFrame && IsStillPlaying)
                Callbacks.Run(static call => call.clip.Begin(call.player, call.playbackSpeed), (clip, player: this, playbackSpeed));
            if (frame >= clip.startFrame && frame <= clip.endFrame && IsStillPlaying)
                Callbacks.Run(static call => call.clip.Tick(call.frame), (clip, frame));
            if (frame == clip.endFrame && IsStillPlaying)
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
        using ScratchCopy<EntityLife> selected = SelectTargets(catcher);
        foreach (EntityLife target in selected)
        {
            foreach (GameplayEffectAsset asset in mark.gameplayEffectAssets)
            {
                // An earlier effect may have killed the target and returned it to its pool, which may even have reused it already.
                if (target.IsOver)
                    break;
                Callbacks.Run(static call => call.Owner.ApplyGameplayEffectTo(GameplayEffectCache.GetOrCreate(call.asset), call.Entity),
                    (abilitySpec.Owner, asset, target.Entity));
            }
        }
    }

    /// <summary>Selects the entities that are switched on. The caller disposes the list.</summary>
    private ScratchCopy<EntityLife> SelectTargets(TargetCatcherBase catcher)
    {
        liveTargets.Clear();
        try
        {
            FindTargets(catcher);
            foreach (AbilitySystemComponent? target in targets)
            {
                if (target != null && !target.IsDisabled)
                    liveTargets.Add(new EntityLife(target));
            }

            return new ScratchCopy<EntityLife>(liveTargets);
        }
        finally
        {
            targets.Clear();
            liveTargets.Clear();
        }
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
        catcher.CatchTargetsNonAllocSafe(abilitySpec.Target, targets);
        if (!owner.IsReplay && targets.Count > 0)
            Callbacks.Run(OnTargetSelection, (owner, name, targets), static (record, call) => record(call.owner, call.name, call.targets));
    }
}
