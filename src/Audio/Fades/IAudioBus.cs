namespace Tovin.NuvoAudio.Runtime;

public interface IAudioBus
{
    /// <summary>Writes the volume out after one of the faders has changed.</summary>
    void UpdateVolume();
}
