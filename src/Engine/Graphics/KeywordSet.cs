namespace Engine.Graphics;

/// <summary>A set of enabled shader keywords.</summary>
internal sealed class KeywordSet
{
    private readonly HashSet<string> names = [];

    /// <summary>Incremented on every change, to invalidate cached variants.</summary>
    public int Version { get; private set; }

    public bool Has(string name) => names.Contains(name);

    public void Set(string name, bool on)
    {
        ArgumentNullException.ThrowIfNull(name);
        if (on ? names.Add(name) : names.Remove(name))
            Version++;
    }

    public void CopyFrom(KeywordSet other)
    {
        names.Clear();
        names.UnionWith(other.names);
        Version++;
    }
}
