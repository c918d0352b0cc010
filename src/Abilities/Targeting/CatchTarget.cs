namespace GAS.Runtime;

/// <summary>Selects the ability's main target.</summary>
public class CatchTarget : TargetCatcherBase
{
    protected override void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results) => results.Add(mainTarget);
}
