namespace Tovin.NuvoAudio.Runtime;

/// <summary>Reserved: no play mode maps to it, and selecting with it throws.</summary>
public class LayeredClipStrategy : IClipSelectionStrategy
{
    public INuvoAudioClip SelectClip(NuvoAudioClip[] clips, ClipSelectionContext context, out int index) => throw new NotImplementedException();
}
