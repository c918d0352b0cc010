namespace Tovin.NuvoAudio.Runtime;

/// <summary>Picks by weight, or uniformly when no clip has one.</summary>
public class RandomClipStrategy : IClipSelectionStrategy
{
    public INuvoAudioClip? SelectClip(NuvoAudioClip[] clips, ClipSelectionContext context, out int index)
    {
        long total = 0;
        foreach (NuvoAudioClip clip in clips)
            total += clip.Weight;
        if (total == 0)
        {
            index = App.Random.Next(clips.Length);
            return clips[index];
        }

        long draw = App.Random.NextInt64(Math.Max(0, total));
        for (index = 0; index < clips.Length; index++)
        {
            draw -= clips[index].Weight;
            if (draw < 0)
                return clips[index];
        }

        index = 0;
        return null;
    }
}
