using System.Text;

namespace QUON.Common;

/// <summary>Caches one small <see cref="StringBuilder"/> per thread.</summary>
internal static class StringBuilderCache
{
    private const int MaxBuilderSize = 360;

    [ThreadStatic]
    private static StringBuilder? cached;

    public static StringBuilder Acquire(int capacity = 16)
    {
        if (capacity <= MaxBuilderSize && cached is { } builder && capacity <= builder.Capacity)
        {
            cached = null;
            return builder.Clear();
        }

        return new StringBuilder(capacity);
    }

    public static string GetStringAndRelease(StringBuilder builder)
    {
        string text = builder.ToString();
        if (builder.Capacity <= MaxBuilderSize)
            cached = builder;
        return text;
    }
}
