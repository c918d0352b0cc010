namespace Tovin.Extension;

/// <summary>The <see cref="EchoFilter"/> of a play, which documents the values and their units. It follows the play across hand-overs.</summary>
public interface IAudioEchoFilterProxy
{
    float delay { get; set; }
    float decayRatio { get; set; }
    float dryMix { get; set; }
    float wetMix { get; set; }
    bool enabled { get; set; }
}
