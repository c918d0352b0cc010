namespace GAS.Runtime;

/// <summary>An instant task on a timeline; null when its class is missing.</summary>
public class RuntimeTaskMark
{
    public int startFrame;
    public InstantAbilityTask? task;
}
