using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>Numbers for the names of shader properties: quicker to find, and the same for the whole process.</summary>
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
