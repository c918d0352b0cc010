namespace Tovin.NuvoAudio.Data;

/// <summary>A sound bank: sounds that are loaded and unloaded together.</summary>
public class AudioAsset : DataObject, IAudioAsset
{
    public AudioEntity[]? Entities;
    public PlaybackGroup? Group;

    /// <summary>For authoring tools; the loader goes by the bank registry.</summary>
    public bool Preload, Persistent;

    private PlaybackGroup? upperGroup;

    public int EntitiesCount => Entities?.Length ?? 0;

    /// <summary>The bank's own group, or else the global one.</summary>
    public PlaybackGroup? PlaybackGroup => Group.OrNull() ?? upperGroup;

    public IEnumerable<IEntityIdentity> GetAllAudioEntities()
    {
        foreach (AudioEntity entity in Entities ??= [])
            yield return entity;
    }

    public void LinkPlaybackGroup(PlaybackGroup? upperGroup)
    {
        if (Group != null)
            Group.SetParent(upperGroup);
        else
            this.upperGroup = upperGroup;
    }
}
