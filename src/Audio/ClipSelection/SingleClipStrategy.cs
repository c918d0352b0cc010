namespace Tovin.NuvoAudio.Runtime;

public class SingleClipStrategy : IClipSelectionStrategy
{
    public INuvoAudioClip SelectClip(NuvoAudioClip[] clips, ClipSelectionContext context, out int index)
    {
        index = 0;
        return clips[0];
    }
}
