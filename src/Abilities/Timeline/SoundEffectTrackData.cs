using GAS.Runtime;

/// <summary>Sounds.</summary>
[Stored]
public class SoundEffectTrackData : TrackDataBase
{
    public List<SoundEffectClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.SoundEffectTracks.Add(this);
}

[Stored]
public class SoundEffectClipEvent : ClipEventBase
{
    /// <summary>What the game's sound system calls it.</summary>
    public string AudioWavroName = "";
    public bool IsStopOnEnd;
    public bool isAttachToOwner;
}
