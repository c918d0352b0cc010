namespace Tovin.NuvoAudio.Runtime;

/// <summary>No clip repeats until all have played, and the last clip of a cycle does not open the next one.</summary>
public class ShuffleClipStrategy : IClipSelectionStrategy
{
    public static void ResetIsUse(NuvoAudioClip[] clips)
    {
        foreach (NuvoAudioClip clip in clips)
            clip.IsUsed = false;
    }

    public INuvoAudioClip? SelectClip(NuvoAudioClip[] clips, ClipSelectionContext context, out int index)
    {
        index = App.Random.Next(clips.Length);
        if (Use(clips, index, out NuvoAudioClip? clip, checkLastUsed: true))
        {
            foreach (NuvoAudioClip other in clips)
                other.IsLastUsed = false;
        }
        else if (!UseNeighbour(clips, ref index, out clip))
        {
            index = 0;
            return null;
        }

        if (Array.TrueForAll(clips, static other => other.IsUsed || !other.IsValid()))
        {
            ResetIsUse(clips);
            clip.IsLastUsed = true;
        }

        return clip;
    }

    internal static bool Use(NuvoAudioClip[] clips, int index, [NotNullWhen(true)] out NuvoAudioClip? clip, bool checkLastUsed)
    {
        NuvoAudioClip candidate = clips[index];
        clip = null;
        if (checkLastUsed && candidate.IsLastUsed)
        {
            candidate.IsLastUsed = false;
            return false;
        }

        if (candidate.IsUsed || !candidate.IsValid())
            return false;
        candidate.IsUsed = true;
        clip = candidate;
        return true;
    }

    private static bool UseNeighbour(NuvoAudioClip[] clips, ref int index, [NotNullWhen(true)] out NuvoAudioClip? clip)
    {
        int direction = App.Random.Next(2) == 0 ? 1 : -1;
        for (int step = 0; step < clips.Length; step++)
        {
            index = (clips.Length + index + direction) % clips.Length;
            if (Use(clips, index, out clip, checkLastUsed: false))
                return true;
        }

        clip = null;
        return false;
    }
}
