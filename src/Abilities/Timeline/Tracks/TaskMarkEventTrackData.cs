namespace GAS.Runtime;

/// <summary>A track of instant tasks.</summary>
[Stored]
public class TaskMarkEventTrackData : TrackDataBase
{
    public List<TaskMarkEvent> markEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.InstantTasks.Add(this);
}
