namespace Tovin.Extension;

/// <summary>The <see cref="DistortionFilter"/> of a play, which documents the values and their units. It follows the play across hand-overs.</summary>
public interface IAudioDistortionFilterProxy
{
    float distortionLevel { get; set; }
    bool enabled { get; set; }
}
