using GAS.General;

namespace GAS.Runtime;

[Stored]
public class ReleaseDurationGameplayEffectClipEvent : ClipEventBase
{
    public JsonData jsonTargetCatcher = new() { Type = typeof(CatchSelf).FullName! };
    public GameplayEffectAsset? gameplayEffectAsset;

    private TargetCatcherBase? targetCatcher;

    public static Type[] TargetCatcherSonTypes => SubclassCache<ReleaseDurationGameplayEffectClipEvent, TargetCatcherBase>.All;

    /// <summary>The catcher, shared by all entities that play this asset: call Init with the owner before each use.</summary>
    public TargetCatcherBase? TargetCatcher => targetCatcher ?? LoadTargetCatcher();

    /// <summary>Recreates the catcher from its JSON. Returns null if its class isn't found.</summary>
    public TargetCatcherBase? LoadTargetCatcher() => targetCatcher = jsonTargetCatcher.Deserialize<TargetCatcherBase>(TargetCatcherSonTypes);

    public void CacheTargetCatcher() => LoadTargetCatcher();

    public void SaveTargetCatcher(TargetCatcherBase targetCatcher) => jsonTargetCatcher = JsonData.Of(targetCatcher);
}
