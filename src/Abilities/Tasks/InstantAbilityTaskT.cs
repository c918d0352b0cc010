namespace GAS.Runtime;

/// <summary>An instant task for specs of one class.</summary>
public abstract class InstantAbilityTaskT<T> : InstantAbilityTask where T : AbilitySpec
{
    public new T Spec => (T)_spec;
}
