namespace GAS.Runtime;

/// <summary>The no-op used when a mark names no task class.</summary>
public class DefaultInstantAbilityTask : InstantAbilityTask
{
    public override void OnExecute() { }
}
