using GAS.General;

namespace GAS.Runtime;

[Stored]
public class ReleaseGameplayEffectMarkEvent : MarkEventBase
{
    public JsonData jsonTargetCatcher = new() { Type = typeof(CatchSelf).FullName! };
    public List<GameplayEffectAsset> gameplayEffectAssets = [];

    private TargetCatcherBase? targetCatcher;

    static ReleaseGameplayEffectMarkEvent() => App.Ended += static () => UnlockConditionChecker = null;

    /// <summary>The game's answer to whether an entity meets the conditions; the text says what for. Without it everybody does.</summary>
    public static Func<UnlockConditionContainer, AbilitySystemComponent, string, bool>? UnlockConditionChecker { get; set; }

    public static Type[] TargetCatcherSonTypes => SonTypes<ReleaseGameplayEffectMarkEvent, TargetCatcherBase>.All;

    /// <summary>Shared by all who play this asset: tell it the owner before each use.</summary>
    public TargetCatcherBase? TargetCatcher => targetCatcher ?? LoadTargetCatcher();

    /// <summary>Makes it anew; null when its class is missing.</summary>
    public TargetCatcherBase? LoadTargetCatcher() => targetCatcher = jsonTargetCatcher.Make<TargetCatcherBase>(TargetCatcherSonTypes);

    public void CacheTargetCatcher() => LoadTargetCatcher();

    public void SaveTargetCatcher(TargetCatcherBase targetCatcher) => jsonTargetCatcher = JsonData.Of(targetCatcher);

    public virtual bool CheckUnlockConditions(AbilitySystemComponent owner) =>
        !unlockConditions.AsksForSomething
        || UnlockConditionChecker == null
        || UnlockConditionChecker(unlockConditions, owner, $"Release Effect ({gameplayEffectAssets?.Count ?? 0} effects)");
}
