namespace GAS.Runtime;

/// <summary>An instant task on a timeline. <see cref="task"/> is null if its class wasn't found.</summary>
public class RuntimeTaskMark
{
    public int startFrame;
    public InstantAbilityTask? task;
}
