using GAS.Runtime.TrackCue;

namespace GAS.Runtime;

/// <summary>
/// The tracks of a timeline made ready for one spec: with tasks, cues and catchers of its own. All of them are made here, when the
/// ability is granted, so that playing costs no garbage.
/// </summary>
internal sealed class TimelineTracks
{
    public TimelineTracks(AbilitySpec spec, TimelineAbilityAssetBase asset, InstanceCueSoundEffectOverlay? makeSound, InstanceCueFxOverlay? makeFx)
    {
        // Marks of one frame keep the order of the asset.
        InstantCues = [.. asset.InstantCues.SelectMany(track => track.markEvents).OrderBy(mark => mark.startFrame)];
        Releases = [.. asset.ReleaseGameplayEffect.SelectMany(track => track.markEvents).OrderBy(mark => mark.startFrame)];
        foreach (ReleaseGameplayEffectMarkEvent mark in Releases)
            mark.CacheTargetCatcher();
        InstantTasks =
        [
            .. asset.InstantTasks
                .SelectMany(track => track.markEvents)
                .SelectMany(mark => mark.InstantTasks, (mark, task) => new RuntimeTaskMark { startFrame = mark.startFrame, task = task.CreateTask(spec) })
                .OrderBy(mark => mark.startFrame),
        ];

        var cues = new List<RuntimeClipInfo>();
        foreach (DurationalCueClipEvent clip in asset.DurationalCues.SelectMany(track => track.clipEvents))
        {
            if (clip.cue != null && clip.cue.ApplyFrom(spec) is { } cue)
                cues.Add(Place(new RuntimeDurationCueClip { cueSpec = cue }, clip));
        }

        var buffs = new List<RuntimeClipInfo>();
        foreach (BuffGameplayEffectClipEvent clip in asset.BuffGameplayEffects.SelectMany(track => track.clipEvents))
        {
            if (Lasts(clip.gameplayEffect))
                buffs.Add(Place(new RuntimeBuffClip { buff = GameplayEffectCache.GetOrCreate(clip.gameplayEffect) }, clip));
        }

        var tasks = new List<RuntimeClipInfo>();
        foreach (TaskClipEvent clip in asset.OngoingTasks.SelectMany(track => track.clipEvents))
            tasks.Add(Place(new RuntimeTaskClip { task = clip.ongoingTask.CreateTask(spec) }, clip));

        var effects = new List<RuntimeClipInfo>();
        foreach (ReleaseDurationGameplayEffectClipEvent clip in asset.ReleaseDurationGameplayEffect.SelectMany(track => track.clipEvents))
        {
            if (!Lasts(clip.gameplayEffectAsset))
                continue;
            clip.CacheTargetCatcher();
            effects.Add(Place(new RuntimeReleaseDurationGameplayEffectClip { clipEvent = clip }, clip));
        }

        var animations = new List<RuntimeClipInfo>();
        foreach (AnimationCueClipEvent clip in asset.AnimationTracks.SelectMany(track => track.clipEvents))
        {
            var cue = new CueAnimationClip(spec);
            cue.SetCue(clip);
            animations.Add(Place(new RuntimeAnimationClip { cueSpec = cue }, clip));
        }

        var sounds = new List<RuntimeClipInfo>();
        foreach (SoundEffectClipEvent clip in asset.SoundEffectTracks.SelectMany(track => track.clipEvents))
        {
            CueSoundEffect cue = makeSound?.Invoke(spec) ?? new CueSoundEffect(spec);
            cue.SetCue(clip);
            sounds.Add(Place(new RuntimeSoundEffectClip { cueSpec = cue }, clip));
        }

        var fx = new List<RuntimeClipInfo>();
        foreach (FxClipEvent clip in asset.FxTracks.SelectMany(track => track.clipEvents))
        {
            CueFx cue = makeFx?.Invoke(spec) ?? new CueFx(spec);
            cue.cue = clip;
            fx.Add(Place(new RuntimeFxClip { cueSpec = cue }, clip));
        }

        Clips = [.. cues, .. buffs, .. tasks, .. effects, .. animations, .. sounds, .. fx];
        ClipsToBreakOff = [.. cues, .. buffs, .. effects, .. tasks, .. fx, .. sounds];
    }

    public InstantCueMarkEvent[] InstantCues { get; }

    public ReleaseGameplayEffectMarkEvent[] Releases { get; }

    public RuntimeTaskMark[] InstantTasks { get; }

    /// <summary>In the order in which a frame ticks them.</summary>
    public RuntimeClipInfo[] Clips { get; }

    /// <summary>Those that leave something behind, in the order in which it is undone.</summary>
    public RuntimeClipInfo[] ClipsToBreakOff { get; }

    private static bool Lasts([NotNullWhen(true)] GameplayEffectAsset? asset) => asset != null && asset.IsDurationalPolicy();

    private static RuntimeClipInfo Place(RuntimeClipInfo clip, ClipEventBase at)
    {
        clip.startFrame = at.startFrame;
        clip.endFrame = at.EndFrame;
        return clip;
    }
}
