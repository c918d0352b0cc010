using GAS.Runtime.TrackCue;

namespace GAS.Runtime;

/// <summary>A visual effect on a timeline.</summary>
public class RuntimeFxClip : RuntimeClipInfo
{
    public CueFx cueSpec = null!;

    internal override void Begin(ITimelinePlayback playback, float speed) => cueSpec.OnAdd();

    internal override void Tick(int frame) => cueSpec.OnTick();

    internal override void End() => cueSpec.OnRemove();
}
