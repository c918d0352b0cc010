using System.Collections.Concurrent;

namespace GAS.Runtime;

/// <summary>The full name of an attribute, "Set.Attribute", in its parts. Each name is split once.</summary>
internal sealed record AttributePath(string Set, string Attribute)
{
    private static readonly ConcurrentDictionary<string, AttributePath?> known = new();

    /// <summary>Null for a name without a dot; what follows a second one is ignored.</summary>
    public static AttributePath? Of(string? fullName) => string.IsNullOrEmpty(fullName) ? null : known.GetOrAdd(fullName, static name =>
    {
        string[] parts = name.Split('.');
        return parts.Length < 2 ? null : new AttributePath(parts[0], parts[1]);
    });
}
