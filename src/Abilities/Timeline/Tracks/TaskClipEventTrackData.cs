namespace GAS.Runtime;

/// <summary>Tasks that run for a while.</summary>
[Stored]
public class TaskClipEventTrackData : TrackDataBase
{
    public List<TaskClipEvent> clipEvents = [];

    public override void AddToAbilityAsset(TimelineAbilityAssetBase abilityAsset) => abilityAsset.OngoingTasks.Add(this);

    public override void DefaultInit() => trackName = "Task Clips";
}
