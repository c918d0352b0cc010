namespace GAS.Runtime;

/// <summary>The owner itself.</summary>
public class CatchSelf : TargetCatcherBase
{
    protected override void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results) => results.Add(Owner);
}
