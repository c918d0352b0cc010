namespace GAS.Runtime;

/// <summary>An instant task with typed access to its ability spec.</summary>
public abstract class InstantAbilityTaskT<T> : InstantAbilityTask where T : AbilitySpec
{
    public new T Spec => (T)_spec;
}
