namespace Tovin.NuvoAudio.Runtime;

/// <summary>Treats the weights, in ascending order, as velocity thresholds.</summary>
public class VelocityClipStrategy : IClipSelectionStrategy
{
    public INuvoAudioClip SelectClip(NuvoAudioClip[] clips, ClipSelectionContext context, out int index)
    {
        int reached = 0;
        while (reached < clips.Length && clips[reached].Velocity <= context.Value)
            reached++;
        index = Math.Max(reached - 1, 0);
        return clips[index];
    }
}
