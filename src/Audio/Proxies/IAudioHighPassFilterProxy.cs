namespace Tovin.Extension;

/// <summary>The <see cref="HighPassFilter"/> of a play, which documents the values and their units. It follows the play across hand-overs.</summary>
public interface IAudioHighPassFilterProxy
{
    float cutoffFrequency { get; set; }
    float highpassResonanceQ { get; set; }
    bool enabled { get; set; }
}
