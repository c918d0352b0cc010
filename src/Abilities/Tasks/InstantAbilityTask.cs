namespace GAS.Runtime;

/// <summary>A task that runs at one frame.</summary>
public abstract class InstantAbilityTask : AbilityTaskBase
{
    public UnlockConditionContainer unlockConditions = UnlockConditionContainer.CreateDefault();

    /// <summary>Whether the owner meets the conditions: only the game can tell.</summary>
    public virtual bool CheckUnlockConditions() => true;

    public abstract void OnExecute();
}
