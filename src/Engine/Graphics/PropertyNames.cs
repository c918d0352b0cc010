using System.Collections.Concurrent;

namespace Engine.Graphics;

/// <summary>Maps shader property names to integer ids, which are faster to look up and stable for the life of the process.</summary>
internal static class PropertyNames
{
    private static readonly ConcurrentDictionary<string, int> ids = new();
    private static int last;

    public static readonly int MainTexture = IdOf("_MainTex");

    public static int IdOf(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        return ids.TryGetValue(name, out int id) ? id : ids.GetOrAdd(name, static _ => Interlocked.Increment(ref last));
    }
}
