namespace Tovin.NuvoAudio.Runtime;

public enum AudioTrackType
{
    Generic,
    Dominator,
}

/// <summary>Lends out the mixer groups of one track family. When all are in use it logs a warning and gives null.</summary>
public class AudioTrackObjectPool(MixerGroup[] audioMixerGroups, bool isDominator = false) : ObjectPool<MixerGroup>(null, audioMixerGroups.Length)
{
    private const string DominatorsUsedUp = "You have used up all the [Dominator] tracks. " +
        "If you need more tracks, please click the [Add Dominator Track] button in Tool/NuvoAudio/Preference.";

    private const string TracksUsedUp = "You have reached the limit of NuvoAudio tracks count, which is way beyond the MaxRealVoices count. " +
        "That means the sound will be inaudible, and also uncontrollable. For more infomation, please check the documentation";

    private int usedTrackCount;

    internal int LentCount => usedTrackCount - Pool.Count;

    internal bool IsUsedUp => LentCount == audioMixerGroups.Length;

    protected override MixerGroup? CreateObject()
    {
        if (usedTrackCount < audioMixerGroups.Length)
            return audioMixerGroups[usedTrackCount++];
        Log.Warning(Utility.LogTitle + (isDominator ? DominatorsUsedUp : TracksUsedUp));
        return null;
    }

    // The groups belong to the mixer.
    protected override void DestroyObject(MixerGroup instance) { }
}
