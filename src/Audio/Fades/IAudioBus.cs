namespace Tovin.NuvoAudio.Runtime;

public interface IAudioBus
{
    /// <summary>Writes out what has changed in one of the faders.</summary>
    void UpdateVolume();
}
