namespace GAS.Runtime;

/// <summary>Selects the ability's owner.</summary>
public class CatchSelf : TargetCatcherBase
{
    protected override void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results) => results.Add(Owner);
}
