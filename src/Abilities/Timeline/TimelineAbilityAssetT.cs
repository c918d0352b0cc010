namespace GAS.Runtime;

/// <summary>The timeline of abilities of one class.</summary>
public abstract class TimelineAbilityAssetT<T> : TimelineAbilityAssetBase where T : AbstractAbility
{
    public sealed override Type AbilityType() => typeof(T);
}
