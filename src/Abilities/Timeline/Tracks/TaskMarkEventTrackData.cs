namespace GAS.Runtime;

/// <summary>Tasks that run at one frame.</summary>
[Stored]
public class TaskMarkEventTrackData : TrackDataBase
{
    public List<TaskMarkEvent> markEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.InstantTasks.Add(this);
}
