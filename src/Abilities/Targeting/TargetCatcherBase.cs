namespace GAS.Runtime;

/// <summary>Selects the entities that an ability applies its effects to.</summary>
public abstract class TargetCatcherBase
{
    /// <summary>The entity that is using the ability.</summary>
    public AbilitySystemComponent Owner = null!;

    public virtual void Init(AbilitySystemComponent owner) => Owner = owner;

    public List<AbilitySystemComponent?> CatchTargets(AbilitySystemComponent? mainTarget)
    {
        var results = new List<AbilitySystemComponent?>();
        CatchTargetsNonAlloc(mainTarget, results);
        return results;
    }

    /// <summary>Clears <paramref name="results"/> and fills it with the targets. Entries may be null.</summary>
    public void CatchTargetsNonAllocSafe(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results)
    {
        results.Clear();
        CatchTargetsNonAlloc(mainTarget, results);
    }

    /// <summary>Appends the targets to the list. Null entries are allowed; callers skip them.</summary>
    protected abstract void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results);
}
