namespace GAS.General;

/// <summary>A value that raises an event on every assignment, even if the value is unchanged.</summary>
public class ObservableValue<T>(T value)
{
    private T value = value;

    /// <summary>Raised with the old and the new value.</summary>
    public event Action<T, T>? OnValueChanged;

    public T Value
    {
        get => value;
        set
        {
            T old = this.value;
            this.value = value;
            Callbacks.Run(ref OnValueChanged, (old, value), static (listener, change) => listener(change.old, change.value));
        }
    }
}
