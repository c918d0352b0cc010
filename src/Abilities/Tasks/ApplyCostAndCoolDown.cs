namespace GAS.Runtime;

/// <summary>Pays the ability's cost and starts its cooldown when the timeline reaches this task.</summary>
public class ApplyCostAndCoolDown : InstantAbilityTask
{
    public override void OnExecute() => _spec.DoCost();
}
