namespace Tovin.NuvoAudio.Runtime;

public interface IClipSelectionStrategy
{
    /// <summary>Picks one of at least one entry; null when none qualifies.</summary>
    INuvoAudioClip? SelectClip(NuvoAudioClip[] clips, ClipSelectionContext context, out int index);
}

/// <param name="Id">The sound that is played.</param>
/// <param name="Value">The velocity, the <see cref="PlaybackStage"/> of a chained sound, or 0.</param>
public record struct ClipSelectionContext(SoundID Id, int Value);
