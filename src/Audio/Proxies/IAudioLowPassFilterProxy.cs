namespace Tovin.Extension;

/// <summary>The <see cref="LowPassFilter"/> of a play, which documents the values and their units. It follows the play across hand-overs.</summary>
public interface IAudioLowPassFilterProxy
{
    float cutoffFrequency { get; set; }
    Curve? customCutoffCurve { get; set; }
    float lowpassResonanceQ { get; set; }
    bool enabled { get; set; }
}
