namespace GAS.Runtime;

/// <summary>A piece of behaviour that the game writes and authors place on timelines. Each spec has tasks of its own.</summary>
public abstract class AbilityTaskBase
{
    protected AbilitySpec _spec = null!;

    public AbilitySpec Spec => _spec;

    public virtual void Init(AbilitySpec spec) => _spec = spec;
}
