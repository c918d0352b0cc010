namespace Tovin.Extension;

/// <summary>Forwards to a filter and records what was written, so that it can be replayed on the filter of a successor player.</summary>
public abstract class AudioFilterProxy<TFilter>(TFilter source) : IAudioEffectModifier where TFilter : Component
{
    // Oldest first, because setters may affect each other: a plain cut-off drops the cut-off curve.
    private readonly List<IWrite> writes = [];

    private interface IWrite
    {
        void ApplyTo(TFilter filter);
    }

    public bool enabled { get => Source.Enabled; set => Write(value, static (filter, v) => filter.Enabled = v); }

    private protected TFilter Source { get; private set; } = source;

    public void TransferValueTo<T>(T? target) where T : Component
    {
        if (target.OrNull() is not TFilter filter || Source == null)
            return;
        foreach (IWrite write in writes)
            write.ApplyTo(filter);
        Source = filter;
    }

    /// <param name="setter">A static lambda: its identity stands for the property.</param>
    private protected void Write<TValue>(TValue value, Action<TFilter, TValue> setter)
    {
        if (Source == null || (value is float number && !NuvoAudio.Finite.Check(number, "A filter value")))
            return;
        PropertyWrite<TValue> write = TakeWrite(setter) ?? new(setter);
        write.Value = value;
        write.ApplyTo(Source);
        writes.Add(write);
    }

    private PropertyWrite<TValue>? TakeWrite<TValue>(Action<TFilter, TValue> setter)
    {
        for (int i = 0; i < writes.Count; i++)
        {
            if (writes[i] is PropertyWrite<TValue> write && write.Setter == setter)
            {
                writes.RemoveAt(i);
                return write;
            }
        }

        return null;
    }

    private sealed class PropertyWrite<TValue>(Action<TFilter, TValue> setter) : IWrite
    {
        public Action<TFilter, TValue> Setter => setter;

        public TValue Value { get; set; } = default!;

        public void ApplyTo(TFilter filter) => setter(filter, Value);
    }
}
