namespace GAS.Runtime;

/// <summary>Keeps an effect on the owner for the length of a clip, regardless of the effect's own duration.</summary>
public class RuntimeBuffClip : RuntimeClipInfo
{
    public GameplayEffect buff = null!;
    public GameplayEffectSpec? buffSpec;

    internal override void Begin(ITimelinePlayback playback, float speed)
    {
        buffSpec = ApplyUntilRemoved(playback.Owner, buff, playback.Owner);
        if (!playback.IsAt(startFrame))
            End();
    }

    internal override void End()
    {
        GameplayEffectSpec? ended = buffSpec;
        buffSpec = null;
        ended?.RemoveSelf();
    }
}
