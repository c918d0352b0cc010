using System.Text;

namespace Engine.Application;

/// <summary>A text under construction in a pooled builder: <c>using var text = PooledText.Open();</c></summary>
public ref struct PooledText
{
    private const int LargestKept = 64 * 1024;

    [ThreadStatic] private static Stack<StringBuilder>? pool;

    private StringBuilder? builder;

    private PooledText(StringBuilder builder) => this.builder = builder;

    /// <summary>The builder, empty at the start.</summary>
    public readonly StringBuilder Builder => builder ?? throw new ObjectDisposedException(nameof(PooledText));

    /// <summary>Takes a builder from the pool.</summary>
    public static PooledText Open() => new((pool ??= new()).TryPop(out StringBuilder? free) ? free : new StringBuilder(256));

    /// <summary>Gives the builder back.</summary>
    public void Dispose()
    {
        StringBuilder? given = builder;
        builder = null;
        if (given is null or { Capacity: > LargestKept })
            return;
        given.Clear();
        (pool ??= new()).Push(given);
    }

    /// <inheritdoc/>
    public override readonly string ToString() => Builder.ToString();
}
