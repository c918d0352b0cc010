namespace GAS.Runtime;

/// <summary>The asset of abilities of one class.</summary>
public abstract class AbilityAssetT<T> : AbilityAsset where T : class
{
    public sealed override Type AbilityType() => typeof(T);
}
