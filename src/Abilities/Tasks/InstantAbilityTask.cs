namespace GAS.Runtime;

/// <summary>A task that runs at one frame.</summary>
public abstract class InstantAbilityTask : AbilityTaskBase
{
    public UnlockConditionContainer unlockConditions = UnlockConditionContainer.CreateDefault();

    /// <summary>Override to evaluate <see cref="unlockConditions"/>; the task is skipped if this returns false.</summary>
    public virtual bool CheckUnlockConditions() => true;

    public abstract void OnExecute();
}
