using System.Text;

namespace Engine.Maths;

/// <summary>Hashes the names of animation states, clips and bones into lookup ids.</summary>
public static class NameHash
{
    /// <summary>The 32-bit FNV-1a hash of a name, adjusted so that it is never 0 or -1, which callers use for "none".</summary>
    public static int Of(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        uint hash = 2166136261;
        Span<byte> buffer = stackalloc byte[256];
        ReadOnlySpan<byte> bytes = Encoding.UTF8.TryGetBytes(name, buffer, out int written) ? buffer[..written] : Encoding.UTF8.GetBytes(name);
        foreach (byte b in bytes)
            hash = (hash ^ b) * 16777619;
        return (int)hash switch { 0 => 1, -1 => -2, var other => other };
    }
}
