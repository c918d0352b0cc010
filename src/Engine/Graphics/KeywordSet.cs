namespace Engine.Graphics;

/// <summary>Keywords that are on.</summary>
internal sealed class KeywordSet
{
    private readonly HashSet<string> names = [];

    /// <summary>Rises with every change.</summary>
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
