namespace GAS.Runtime;

/// <summary>Something to see or hear that goes with an effect or an ability.</summary>
public abstract class GameplayCue : DataObject
{
    public const int WIDTH_LABEL = 70;

    public string Description = "";

    /// <summary>The owner must carry all of these when the cue begins…</summary>
    public GameplayTag[] RequiredTags = [];

    /// <summary>… and none of these.</summary>
    public GameplayTag[] ImmunityTags = [];

    public virtual bool Triggerable(AbilitySystemComponent? owner) =>
        owner != null && owner.HasAllTags(new GameplayTagSet(RequiredTags)) && !owner.HasAnyTags(new GameplayTagSet(ImmunityTags));
}

/// <summary>A cue with specs of one kind.</summary>
public abstract class GameplayCue<T> : GameplayCue where T : GameplayCueSpec
{
    /// <summary>What holds its state for one owner; null for none.</summary>
    public abstract T? CreateSpec(GameplayCueParameters parameters);
}
