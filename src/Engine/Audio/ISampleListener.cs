namespace Engine.Audio;

/// <summary>A component that reads or modifies the samples of the emitters on the same object.</summary>
public interface ISampleListener
{
    /// <summary>Called on the audio thread with each block of interleaved samples, after the filters. The array is reused: don't keep it.</summary>
    void ReadSamples(float[] block, int channels);
}
