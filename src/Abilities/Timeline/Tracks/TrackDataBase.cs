namespace GAS.Runtime;

/// <summary>One track of a timeline.</summary>
[Stored]
public class TrackDataBase
{
    public string trackName = "";

    /// <summary>For authoring tools: adds this track to the asset's list for its track type.</summary>
    public virtual void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) { }

    /// <summary>For authoring tools: gives a new track its default name.</summary>
    public virtual void DefaultInit() { }
}
