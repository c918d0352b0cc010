using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>Maps shader property names to integer ids, which are faster to look up and stable for the life of the process.</summary>
internal static class PropertyNames
{
    private static readonly ConcurrentDictionary<string, int> numbers = new();
    private static int last;

    public static readonly int MainTexture = Number("_MainTex");

    public static int Number(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        return numbers.TryGetValue(name, out int number) ? number : numbers.GetOrAdd(name, static _ => Interlocked.Increment(ref last));
    }
}
