namespace GAS.Runtime;

/// <summary>One row of a timeline.</summary>
[Stored]
public class TrackDataBase
{
    public string trackName = "";

    /// <summary>For tools: puts the track into the asset's list of its kind.</summary>
    public virtual void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) { }

    /// <summary>For tools: names a new track.</summary>
    public virtual void DefaultInit() { }
}
