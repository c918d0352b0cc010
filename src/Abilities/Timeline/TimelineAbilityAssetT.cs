namespace GAS.Runtime;

/// <summary>A timeline asset that instantiates <typeparamref name="T"/>.</summary>
public abstract class TimelineAbilityAssetT<T> : TimelineAbilityAssetBase where T : AbstractAbility
{
    public sealed override Type AbilityType() => typeof(T);
}
