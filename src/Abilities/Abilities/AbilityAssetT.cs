namespace GAS.Runtime;

/// <summary>An ability asset that instantiates <typeparamref name="T"/>.</summary>
public abstract class AbilityAssetT<T> : AbilityAsset where T : class
{
    public sealed override Type AbilityType() => typeof(T);
}
