using System.Text;

namespace Engine.Application;

/// <summary>A pooled <see cref="StringBuilder"/>, returned on dispose: <c>using var text = PooledText.Open();</c></summary>
public ref struct PooledText
{
    private const int MaxPooledCapacity = 64 * 1024;

    [ThreadStatic] private static Stack<StringBuilder>? pool;

    private StringBuilder? builder;

    private PooledText(StringBuilder builder) => this.builder = builder;

    /// <summary>The rented builder, initially empty. Don't keep it beyond <see cref="Dispose"/>.</summary>
    public readonly StringBuilder Builder => builder ?? throw new ObjectDisposedException(nameof(PooledText));

    /// <summary>Rents a builder from the calling thread's pool.</summary>
    public static PooledText Open() => new((pool ??= new()).TryPop(out StringBuilder? free) ? free : new StringBuilder(256));

    /// <summary>Returns the builder to the pool.</summary>
    public void Dispose()
    {
        StringBuilder? given = builder;
        builder = null;
        if (given is null or { Capacity: > MaxPooledCapacity })
            return;
        given.Clear();
        (pool ??= new()).Push(given);
    }

    /// <inheritdoc/>
    public override readonly string ToString() => Builder.ToString();
}
