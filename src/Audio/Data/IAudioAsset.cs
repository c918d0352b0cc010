namespace Tovin.NuvoAudio.Data;

public interface IAudioAsset
{
    int EntitiesCount { get; }

    PlaybackGroup? PlaybackGroup { get; }

    IEnumerable<IEntityIdentity> GetAllAudioEntities();

    void LinkPlaybackGroup(PlaybackGroup? upperGroup);
}
