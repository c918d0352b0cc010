namespace GAS.Runtime;

/// <summary>Game-defined behaviour that authors place on a timeline. Each ability spec gets its own task instances.</summary>
public abstract class AbilityTaskBase
{
    protected AbilitySpec _spec = null!;

    public AbilitySpec Spec => _spec;

    public virtual void Init(AbilitySpec spec) => _spec = spec;
}
