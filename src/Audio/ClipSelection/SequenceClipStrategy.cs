namespace Tovin.NuvoAudio.Runtime;

/// <summary>Plays the clips in order. The position is kept per sound id and survives a reload of the bank.</summary>
public class SequenceClipStrategy : IClipSelectionStrategy
{
    private static readonly Dictionary<string, int> sequencer = [];

    static SequenceClipStrategy() => App.Ended += ResetAll;

    public static void Reset(SoundID id) => sequencer.Remove(id.ToString());

    public static void ResetAll() => sequencer.Clear();

    public INuvoAudioClip SelectClip(NuvoAudioClip[] clips, ClipSelectionContext context, out int index)
    {
        string id = context.Id.ToString();
        // An updated bank may have fewer clips than the stored position.
        bool hasPlayed = sequencer.TryGetValue(id, out int last) && last < clips.Length;
        index = hasPlayed ? (last + 1) % clips.Length : 0;
        if (clips[index].IsValid())
            sequencer[id] = index;
        else if (hasPlayed)
            index = last;
        return clips[index];
    }
}
