using GAS.Runtime.TrackCue;

namespace GAS.Runtime;

/// <summary>
/// The runtime tracks of a timeline for one spec, with their tasks, cues and target catchers. Everything is created when the ability is
/// granted, so that playback doesn't allocate.
/// </summary>
internal sealed class TimelineTracks
{
    public TimelineTracks(AbilitySpec spec, TimelineAbilityAssetBase asset, InstanceCueSoundEffectOverlay? makeSound, InstanceCueFxOverlay? makeFx)
    {
        // OrderBy is stable, so marks on the same frame keep their order from the asset.
        InstantCues = [.. asset.InstantCues.SelectMany(track => track.markEvents).OrderBy(mark => mark.startFrame)];
        Releases = [.. asset.ReleaseGameplayEffect.SelectMany(track => track.markEvents).OrderBy(mark => mark.startFrame)];
        foreach (ReleaseGameplayEffectMarkEvent mark in Releases)
            mark.CacheTargetCatcher();
        InstantTasks =
        [
            .. asset.InstantTasks
                .SelectMany(track => track.markEvents)
                .SelectMany(mark => mark.InstantTasks, (mark, task) => (mark.startFrame, task))
                .Select(mark => new RuntimeTaskMark { startFrame = mark.startFrame, task = Try(() => mark.task.CreateTask(spec)) })
                .OrderBy(mark => mark.startFrame),
        ];

        RuntimeClipInfo[] cues = Make(asset.DurationalCues.SelectMany(track => track.clipEvents), clip =>
            clip.cue != null && clip.cue.CreateSpec(new() { sourceAbilitySpec = spec, customArguments = [] }) is { } cue
                ? new RuntimeDurationCueClip { cueSpec = cue }
                : null);
        RuntimeClipInfo[] buffs = Make(asset.BuffGameplayEffects.SelectMany(track => track.clipEvents), clip =>
            IsDurational(clip.gameplayEffect) ? new RuntimeBuffClip { buff = GameplayEffectCache.GetOrCreate(clip.gameplayEffect) } : null);
        RuntimeClipInfo[] tasks = Make(asset.OngoingTasks.SelectMany(track => track.clipEvents), clip =>
            new RuntimeTaskClip { task = clip.ongoingTask.CreateTask(spec) });
        RuntimeClipInfo[] effects = Make(asset.ReleaseDurationGameplayEffect.SelectMany(track => track.clipEvents), clip =>
        {
            if (!IsDurational(clip.gameplayEffectAsset))
                return null;
            clip.CacheTargetCatcher();
            return new RuntimeReleaseDurationGameplayEffectClip { clipEvent = clip };
        });
        RuntimeClipInfo[] animations = Make(asset.AnimationTracks.SelectMany(track => track.clipEvents), clip =>
        {
            var cue = new CueAnimationClip(spec);
            cue.SetCue(clip);
            return new RuntimeAnimationClip { cueSpec = cue };
        });
        RuntimeClipInfo[] sounds = Make(asset.SoundEffectTracks.SelectMany(track => track.clipEvents), clip =>
        {
            CueSoundEffect cue = makeSound?.Invoke(spec) ?? new CueSoundEffect(spec);
            cue.SetCue(clip);
            return new RuntimeSoundEffectClip { cueSpec = cue };
        });
        RuntimeClipInfo[] fx = Make(asset.FxTracks.SelectMany(track => track.clipEvents), clip =>
        {
            CueFx cue = makeFx?.Invoke(spec) ?? new CueFx(spec);
            cue.cue = clip;
            return new RuntimeFxClip { cueSpec = cue };
        });

        Clips = [.. cues, .. buffs, .. tasks, .. effects, .. animations, .. sounds, .. fx];
        ClipsToInterrupt = [.. cues, .. buffs, .. effects, .. tasks, .. fx, .. sounds];
    }

    public InstantCueMarkEvent[] InstantCues { get; }

    public ReleaseGameplayEffectMarkEvent[] Releases { get; }

    public RuntimeTaskMark[] InstantTasks { get; }

    /// <summary>All clips, in the order in which each frame ticks them.</summary>
    public RuntimeClipInfo[] Clips { get; }

    /// <summary>The clips that need cleanup when playback is interrupted, in cleanup order.</summary>
    public RuntimeClipInfo[] ClipsToInterrupt { get; }

    private static bool IsDurational([NotNullWhen(true)] GameplayEffectAsset? asset) => asset != null && asset.IsDurationalPolicy();

    /// <summary>Creates the runtime clips for one track type, skipping those for which the factory returns null.</summary>
    private static RuntimeClipInfo[] Make<T>(IEnumerable<T> clips, Func<T, RuntimeClipInfo?> make) where T : ClipEventBase
    {
        var created = new List<RuntimeClipInfo>();
        foreach (T clip in clips)
        {
            if (Try(() => make(clip)) is not { } runtimeClip)
                continue;
            (runtimeClip.startFrame, runtimeClip.endFrame) = (clip.startFrame, clip.EndFrame);
            created.Add(runtimeClip);
        }

        return [.. created];
    }

    /// <summary>Logs what the game's code throws, so that an ability lacks only that event.</summary>
    private static T? Try<T>(Func<T?> create) where T : class
    {
        T? created = null;
        Callbacks.Run(() => created = create());
        return created;
    }
}
