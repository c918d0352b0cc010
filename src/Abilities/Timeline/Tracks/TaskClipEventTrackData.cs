namespace GAS.Runtime;

/// <summary>A track of ongoing tasks.</summary>
[Stored]
public class TaskClipEventTrackData : TrackDataBase
{
    public List<TaskClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.OngoingTasks.Add(this);

    public override void DefaultInit() => trackName = "Task Clips";
}
