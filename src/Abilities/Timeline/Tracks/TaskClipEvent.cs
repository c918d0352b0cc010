namespace GAS.Runtime;

[Stored]
public class TaskClipEvent : ClipEventBase
{
    public OngoingTaskData ongoingTask = new();

    /// <summary>A new task without a spec.</summary>
    public OngoingAbilityTask? Load() => ongoingTask.Load() as OngoingAbilityTask;
}
