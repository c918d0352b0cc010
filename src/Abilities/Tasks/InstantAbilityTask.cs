namespace GAS.Runtime;

/// <summary>A task that runs at one frame.</summary>
public abstract class InstantAbilityTask : AbilityTaskBase
{
    public UnlockConditionContainer unlockConditions = UnlockConditionContainer.CreateDefault();

    /// <summary>Whether the owner meets the conditions: only the game can tell.</summary>
    public virtual bool CheckUnlockConditions() => true;

    public abstract void OnExecute();
}

/// <summary>An instant task for specs of one class.</summary>
public abstract class InstantAbilityTaskT<T> : InstantAbilityTask where T : AbilitySpec
{
    public new T Spec => (T)_spec;
}

/// <summary>Does nothing.</summary>
public class DefaultInstantAbilityTask : InstantAbilityTask
{
    public override void OnExecute() { }
}

/// <summary>Pays the ability's cost and starts its cooldown at this frame.</summary>
public class ApplyCostAndCoolDown : InstantAbilityTask
{
    public override void OnExecute() => _spec.DoCost();
}
