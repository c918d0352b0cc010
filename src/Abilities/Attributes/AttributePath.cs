using System.Collections.Concurrent;

namespace GAS.Runtime;

/// <summary>A full attribute name, "Set.Attribute", split into its parts. Results are cached.</summary>
internal sealed record AttributePath(string Set, string Attribute)
{
    private static readonly ConcurrentDictionary<string, AttributePath?> known = new();

    /// <summary>Splits a full name; returns null if it has no dot. Anything after a second dot is ignored.</summary>
    public static AttributePath? Of(string? fullName) => string.IsNullOrEmpty(fullName) ? null : known.GetOrAdd(fullName, static name =>
    {
        string[] parts = name.Split('.');
        return parts.Length < 2 ? null : new AttributePath(parts[0], parts[1]);
    });
}
