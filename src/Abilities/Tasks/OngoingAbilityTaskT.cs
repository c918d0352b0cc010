namespace GAS.Runtime;

/// <summary>An ongoing task with typed access to its ability spec.</summary>
public abstract class OngoingAbilityTaskT<T> : OngoingAbilityTask where T : AbilitySpec
{
    public new T Spec => (T)_spec;
}
