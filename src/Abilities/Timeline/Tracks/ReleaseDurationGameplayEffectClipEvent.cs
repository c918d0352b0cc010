using GAS.General;

namespace GAS.Runtime;

[Stored]
public class ReleaseDurationGameplayEffectClipEvent : ClipEventBase
{
    public JsonData jsonTargetCatcher = new() { Type = typeof(CatchSelf).FullName! };
    public GameplayEffectAsset? gameplayEffectAsset;

    private TargetCatcherBase? targetCatcher;

    public static Type[] TargetCatcherSonTypes => SonTypes<ReleaseDurationGameplayEffectClipEvent, TargetCatcherBase>.All;

    /// <summary>Shared by all who play this asset: tell it the owner before each use.</summary>
    public TargetCatcherBase? TargetCatcher => targetCatcher ?? LoadTargetCatcher();

    /// <summary>Makes it anew; null when its class is missing.</summary>
    public TargetCatcherBase? LoadTargetCatcher() => targetCatcher = jsonTargetCatcher.Make<TargetCatcherBase>(TargetCatcherSonTypes);

    public void CacheTargetCatcher() => LoadTargetCatcher();

    public void SaveTargetCatcher(TargetCatcherBase targetCatcher) => jsonTargetCatcher = JsonData.Of(targetCatcher);
}
