namespace Tovin.NuvoAudio.Runtime;

/// <summary>Forwards the sample blocks of the source beside it, on the audio thread.</summary>
public class AudioFilterReader : StageBehaviour, ISampleListener
{
    public volatile Action<float[], int>? OnTriggerAudioFilterRead;

    void ISampleListener.ReadSamples(float[] block, int channels) => OnTriggerAudioFilterRead?.Invoke(block, channels);
}
