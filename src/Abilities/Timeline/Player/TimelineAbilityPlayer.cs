using GAS.General;
using GAS.Runtime.TrackCue;

namespace GAS.Runtime;

/// <summary>Hears which targets an ability has selected. The list is reused: copy what you keep.</summary>
public delegate void RecordTargetSelectionDelegate(AbilitySystemComponent owner, string abilityName, List<AbilitySystemComponent?> targets);

/// <summary>Gives the recorded targets of an ability; null or none to let it catch its own.</summary>
public delegate List<AbilitySystemComponent?>? GetReplayTargetsDelegate(AbilitySystemComponent owner, string abilityName);

/// <summary>Makes the game's own visual-effect cue; null for the usual one.</summary>
public delegate CueFx? InstanceCueFxOverlay(AbilitySpec abilitySpec);

/// <summary>Makes the game's own sound cue; null for the usual one.</summary>
public delegate CueSoundEffect? InstanceCueSoundEffectOverlay(AbilitySpec abilitySpec);

/// <summary>Plays the timeline of one spec: 30 frames a second times the playback speed, each frame once.</summary>
public class TimelineAbilityPlayer<T> : ITimelinePlay where T : AbstractAbility
{
    // Set by the game, for each class of abilities.
    public static RecordTargetSelectionDelegate? OnTargetSelection;
    public static GetReplayTargetsDelegate? OnGetReplayTargets;
    public static InstanceCueFxOverlay? instanceCueFx;
    public static InstanceCueSoundEffectOverlay? InstanceCueSoundEffect;

    private readonly TimelineAbilitySpecT<T> abilitySpec;
    private readonly TimelineTracks tracks;
    private readonly List<AbilitySystemComponent?> targets = [];

    private int currentFrame, brokenOff;
    private double playTotalTime;

    // Which play runs, and which one the frame belongs to that is being ticked: an event may break its play off and begin a new one.
    private int play, tickedPlay;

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
        TimelineAbilityAssetBase asset = AbilityAsset ?? throw new ArgumentException($"The ability \"{abilitySpec.Ability.Name}\" has no timeline.", nameof(abilitySpec));
        tracks = new TimelineTracks(abilitySpec, asset, InstanceCueSoundEffect, instanceCueFx);
    }

    public bool IsPlaying { get; private set; }

    /// <summary>Null when the ability's asset has no timeline.</summary>
    public TimelineAbilityAssetBase? AbilityAsset => abilitySpec.Ability.DataReference as TimelineAbilityAssetBase;

    AbilitySystemComponent ITimelinePlay.Owner => abilitySpec.Owner;

    bool ITimelinePlay.GoesOn => GoesOn;

    private bool GoesOn => IsPlaying && play == tickedPlay;

    /// <summary>From the start.</summary>
    public void Play()
    {
        // What still runs would be forgotten, and its effects stay for ever.
        Stop();
        play++;
        IsPlaying = true;
        brokenOff = 0;
        currentFrame = -1;
        playTotalTime = 0;
        foreach (RuntimeClipInfo clip in tracks.Clips)
        {
            if (clip is RuntimeBuffClip buff)
                buff.buffSpec = null;
        }
    }

    /// <summary>Breaks the play off and undoes what still runs.</summary>
    public void Stop()
    {
        if (!IsPlaying)
            return;
        int stopped = play;
        // A clip's end may begin the next play, which then breaks off the rest before it starts.
        while (play == stopped && brokenOff < tracks.ClipsToBreakOff.Length)
            Guarded.Run((clip: tracks.ClipsToBreakOff[brokenOff++], currentFrame), static call => call.clip.BreakOff(call.currentFrame));
        if (play == stopped)
            IsPlaying = false;
    }

    /// <summary>Goes on by one engine frame. Speeds that lead nowhere leave it where it is.</summary>
    public void Tick(float playbackSpeed)
    {
        if (!IsPlaying || !float.IsFinite(playbackSpeed) || playbackSpeed <= 0)
            return;
        tickedPlay = play;
        playTotalTime += (double)Time.Delta * playbackSpeed;
        int target = (int)(playTotalTime * GASTimer.FrameRate);
        while (GoesOn && currentFrame < target)
            TickFrame(++currentFrame, playbackSpeed);
        if (!GoesOn || currentFrame < AbilityAsset!.FrameCount)
            return;
        // Past the last frame, where nothing is left to undo.
        currentFrame++;
        IsPlaying = false;
        if (!AbilityAsset.manualEndAbility)
            abilitySpec.TryEndAbility();
    }

    List<AbilitySystemComponent?> ITimelinePlay.SelectTargets(TargetCatcherBase catcher) => SelectTargets(catcher);

    private void TickFrame(int frame, float playbackSpeed)
    {
        foreach (InstantCueMarkEvent mark in tracks.InstantCues)
        {
            if (mark.startFrame == frame && GoesOn)
                Fire(mark);
        }

        foreach (ReleaseGameplayEffectMarkEvent mark in tracks.Releases)
        {
            if (mark.startFrame == frame && GoesOn)
                Guarded.Run((player: this, mark), static call => call.player.Release(call.mark));
        }

        foreach (RuntimeTaskMark mark in tracks.InstantTasks)
        {
            if (mark.startFrame == frame && GoesOn && mark.task != null)
                Guarded.Run(mark.task, Execute);
        }

        foreach (RuntimeClipInfo clip in tracks.Clips)
        {
            if (frame == clip.startFrame && GoesOn)
                Guarded.Run((clip, player: this, playbackSpeed), static call => call.clip.Begin(call.player, call.playbackSpeed));
            if (frame >= clip.startFrame && frame <= clip.endFrame && GoesOn)
                Guarded.Run((clip, frame), static call => call.clip.Tick(call.frame));
            if (frame == clip.endFrame && GoesOn)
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
        foreach (GameplayCueInstant cue in mark.cues)
        {
            if (cue != null)
                Guarded.Run((cue, abilitySpec), static call => call.cue.ApplyFrom(call.abilitySpec));
        }
    }

    /// <summary>All targets of a mark are hit at once: what the first one does in return saves none of the others.</summary>
    private void Release(ReleaseGameplayEffectMarkEvent mark)
    {
        if (!mark.CheckUnlockConditions(abilitySpec.Owner) || mark.TargetCatcher is not { } catcher)
            return;
        SelectTargets(catcher);
        foreach (AbilitySystemComponent? target in targets)
        {
            foreach (GameplayEffectAsset asset in mark.gameplayEffectAssets)
            {
                // An effect may have killed the target and returned it to its pool; it would come back with the rest.
                if (target == null || target.IsDisabled)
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
