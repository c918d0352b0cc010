using GAS.Runtime.TrackCue;

namespace GAS.Runtime;

/// <summary>A sound on a timeline.</summary>
public class RuntimeSoundEffectClip : RuntimeClipInfo
{
    public CueSoundEffect cueSpec = null!;

    internal override void Begin(ITimelinePlayback playback, float speed) => cueSpec.OnAdd();

    internal override void Tick(int frame) => cueSpec.OnTick();

    internal override void End() => cueSpec.OnRemove();
}
