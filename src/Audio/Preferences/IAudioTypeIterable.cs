namespace Tovin.NuvoAudio.Runtime;

/// <summary>A visitor for <see cref="Utility.ForeachConcreteAudioType{T}"/>; a struct, so that the walk allocates nothing.</summary>
public interface IAudioTypeIterable
{
    void OnEachAudioType(NuvoAudioType audioType);
}

public record struct PlaybackPrefInitializer(Dictionary<NuvoAudioType, AudioTypePlaybackPreference>? AudioTypePref) : IAudioTypeIterable
{
    public readonly void OnEachAudioType(NuvoAudioType audioType) => AudioTypePref?.TryAdd(audioType, new AudioTypePlaybackPreference());
}

public record struct PlaybackPrefSetter<T>(
    NuvoAudioType TargetType,
    IReadOnlyDictionary<NuvoAudioType, AudioTypePlaybackPreference> AudioTypePref,
    Action<AudioTypePlaybackPreference, T> OnModifyPref,
    T Parameter) : IAudioTypeIterable
{
    public readonly void OnEachAudioType(NuvoAudioType audioType)
    {
        if (TargetType.Contains(audioType) && AudioTypePref.TryGetValue(audioType, out AudioTypePlaybackPreference? preference))
            OnModifyPref(preference, Parameter);
    }
}

public record struct OriginVolumeRecorder(NuvoAudioType TargetType, Dictionary<NuvoAudioType, float> SystemOriginalVolumes) : IAudioTypeIterable
{
    public readonly void OnEachAudioType(NuvoAudioType audioType)
    {
        if (TargetType.Contains(audioType) && SoundManager.Instance.TryGetAudioTypePref(audioType, out IAudioPlaybackPref? preference))
            SystemOriginalVolumes[audioType] = preference.Volume;
    }
}
