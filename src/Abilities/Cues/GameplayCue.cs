namespace GAS.Runtime;

/// <summary>Visual or audio feedback that accompanies an effect or an ability.</summary>
public abstract class GameplayCue : DataObject
{
    public const int WIDTH_LABEL = 70;

    public string Description = "";

    /// <summary>The cue plays only if the owner has all of these tags.</summary>
    public GameplayTag[] RequiredTags = [];

    /// <summary>The cue doesn't play if the owner has any of these tags.</summary>
    public GameplayTag[] ImmunityTags = [];

    public virtual bool Triggerable(AbilitySystemComponent? owner) =>
        owner != null && owner.HasAllTags(new GameplayTagSet(RequiredTags)) && !owner.HasAnyTags(new GameplayTagSet(ImmunityTags));
}

/// <summary>A cue that creates specs of type <typeparamref name="T"/>.</summary>
public abstract class GameplayCue<T> : GameplayCue where T : GameplayCueSpec
{
    /// <summary>Creates the cue's per-owner instance. May return null to play nothing.</summary>
    public abstract T? CreateSpec(GameplayCueParameters parameters);
}
