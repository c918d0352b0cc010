namespace Tovin.Extension;

/// <summary>The <see cref="ChorusFilter"/> of a play, which documents the values and their units. It follows the play across hand-overs.</summary>
public interface IAudioChorusFilterProxy
{
    float dryMix { get; set; }
    float wetMix1 { get; set; }
    float wetMix2 { get; set; }
    float wetMix3 { get; set; }
    float delay { get; set; }
    float rate { get; set; }
    float depth { get; set; }
    bool enabled { get; set; }
}
