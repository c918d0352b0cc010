namespace GAS.Runtime;

/// <summary>An ongoing task for specs of one class.</summary>
public abstract class OngoingAbilityTaskT<T> : OngoingAbilityTask where T : AbilitySpec
{
    public new T Spec => (T)_spec;
}
