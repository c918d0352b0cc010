namespace GAS.General;

/// <summary>A value that reports each assignment, also one that changes nothing.</summary>
public class ObservableValue<T>(T value)
{
    private T value = value;

    /// <summary>The old and the new value.</summary>
    public event Action<T, T>? OnValueChanged;

    public T Value
    {
        get => value;
        set
        {
            T old = this.value;
            this.value = value;
            OnValueChanged?.Invoke(old, value);
        }
    }
}
