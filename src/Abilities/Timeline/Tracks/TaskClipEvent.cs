namespace GAS.Runtime;

[Stored]
public class TaskClipEvent : ClipEventBase
{
    public OngoingTaskData ongoingTask = new();

    /// <summary>Creates the task without initialising it. Returns null if its class isn't found.</summary>
    public OngoingAbilityTask? Load() => ongoingTask.Load() as OngoingAbilityTask;
}
