namespace GAS.Runtime;

/// <summary>Does nothing.</summary>
public class DefaultInstantAbilityTask : InstantAbilityTask
{
    public override void OnExecute() { }
}
