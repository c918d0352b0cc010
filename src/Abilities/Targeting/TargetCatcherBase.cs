namespace GAS.Runtime;

/// <summary>Chooses the entities on which an ability releases its effects.</summary>
public abstract class TargetCatcherBase
{
    /// <summary>Whose ability it is.</summary>
    public AbilitySystemComponent Owner = null!;

    public virtual void Init(AbilitySystemComponent owner) => Owner = owner;

    public List<AbilitySystemComponent?> CatchTargets(AbilitySystemComponent? mainTarget)
    {
        var results = new List<AbilitySystemComponent?>();
        CatchTargetsNonAlloc(mainTarget, results);
        return results;
    }

    /// <summary>Empties the list first.</summary>
    public void CatchTargetsNonAllocSafe(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results)
    {
        results.Clear();
        CatchTargetsNonAlloc(mainTarget, results);
    }

    /// <summary>Appends the targets; a missing one is skipped by whoever reads the list.</summary>
    protected abstract void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results);
}
