namespace Tovin.NuvoAudio.Runtime;

public class ChainedClipStrategy : IClipSelectionStrategy
{
    /// <exception cref="IndexOutOfRangeException">The sound has no clip for the stage.</exception>
    public INuvoAudioClip SelectClip(NuvoAudioClip[] clips, ClipSelectionContext context, out int index)
    {
        index = Math.Max(context.Value, 1) - 1;
        if (index >= clips.Length)
            throw new IndexOutOfRangeException($"There's no clip for Chained Play Mode Stage:<b>{(PlaybackStage)context.Value}</b>");
        return clips[index];
    }
}
