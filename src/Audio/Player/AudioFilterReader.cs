namespace Tovin.NuvoAudio.Runtime;

/// <summary>Forwards the sample blocks of the source beside it, on the audio thread.</summary>
public class AudioFilterReader : StageBehaviour, ISampleListener
{
    public volatile Action<float[], int>? OnTriggerAudioFilterRead;

    private volatile Action<float[], int>? failed;

    void ISampleListener.ReadSamples(float[] block, int channels)
    {
        Action<float[], int>? callback = OnTriggerAudioFilterRead;
        try
        {
            callback?.Invoke(block, channels);
        }
        catch (Exception e)
        {
            // Log only once: the callback would throw again for every block.
            if (failed != callback)
                Log.Exception(e, this);
            failed = callback;
        }
    }

    internal void SetCallback(Action<float[], int>? callback)
    {
        OnTriggerAudioFilterRead = callback;
        failed = null;
        Enabled = callback != null;
    }
}
