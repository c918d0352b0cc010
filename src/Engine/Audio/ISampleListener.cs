namespace Engine.Audio;

/// <summary>A component beside an emitter that hears its samples and may change them.</summary>
public interface ISampleListener
{
    /// <summary>Comes with each block, channels in turn, on the thread of the sound.</summary>
    void ReadSamples(float[] block, int channels);
}
