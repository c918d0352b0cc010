using GAS.General;

namespace GAS.Runtime;

[Stored]
public class ReleaseGameplayEffectMarkEvent : MarkEventBase
{
    public JsonData jsonTargetCatcher = new() { Type = typeof(CatchSelf).FullName! };
    public List<GameplayEffectAsset> gameplayEffectAssets = [];

    private TargetCatcherBase? targetCatcher;

    static ReleaseGameplayEffectMarkEvent() => App.Ended += static () => UnlockConditionChecker = null;

    /// <summary>
    /// Set by the game to decide whether an entity meets a mark's unlock conditions; the string describes the mark. If null, all marks are
    /// unlocked.
    /// </summary>
    public static Func<UnlockConditionContainer, AbilitySystemComponent, string, bool>? UnlockConditionChecker { get; set; }

    public static Type[] TargetCatcherSonTypes => SubclassCache<ReleaseGameplayEffectMarkEvent, TargetCatcherBase>.All;

    /// <summary>The catcher, shared by all entities that play this asset: call Init with the owner before each use.</summary>
    public TargetCatcherBase? TargetCatcher => targetCatcher ?? LoadTargetCatcher();

    /// <summary>Recreates the catcher from its JSON. Returns null if its class isn't found.</summary>
    public TargetCatcherBase? LoadTargetCatcher() => targetCatcher = jsonTargetCatcher.Deserialize<TargetCatcherBase>(TargetCatcherSonTypes);

    public void CacheTargetCatcher() => LoadTargetCatcher();

    public void SaveTargetCatcher(TargetCatcherBase targetCatcher) => jsonTargetCatcher = JsonData.Of(targetCatcher);

    public virtual bool CheckUnlockConditions(AbilitySystemComponent owner) =>
        !unlockConditions.HasConditions
        || UnlockConditionChecker == null
        || UnlockConditionChecker(unlockConditions, owner, $"Release Effect ({gameplayEffectAssets?.Count ?? 0} effects)");
}
