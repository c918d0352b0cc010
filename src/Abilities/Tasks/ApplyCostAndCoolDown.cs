namespace GAS.Runtime;

/// <summary>Pays the ability's cost and starts its cooldown at this frame.</summary>
public class ApplyCostAndCoolDown : InstantAbilityTask
{
    public override void OnExecute() => _spec.DoCost();
}
