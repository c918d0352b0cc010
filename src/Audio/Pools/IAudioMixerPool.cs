namespace Tovin.NuvoAudio.Runtime;

public interface IAudioMixerPool
{
    /// <summary>Null when all tracks of that type are in use.</summary>
    MixerGroup? GetTrack(AudioTrackType trackType);

    void ReturnTrack(AudioTrackType trackType, MixerGroup track);

    void ReturnPlayer(AudioPlayer player);
}
