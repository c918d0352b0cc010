namespace Builder;

/// <summary>A bundle to be made: the files in it, and which other bundles they need.</summary>
public sealed class PlannedBundle(string name, BundleRule rule)
{
    public string Name => name;

    public BundleRule Rule => rule;

    public bool IsRaw => rule.Raw == true;

    public bool IsZipped => IsRaw && rule.Zip == true;

    public bool IsBuiltIn => rule.BuiltIn == true;

    public string[] Tags => rule.Tags ?? [];

    public List<SourceFile> Files { get; } = [];

    /// <summary>Those to which its files refer.</summary>
    public HashSet<PlannedBundle> Needs { get; } = [];

    /// <summary>Changes with the content of the bundle's file.</summary>
    public string Stamp => string.Join('\n', Files.Select(file => $"{file.Path} {file.Stamp}").Prepend($"{IsRaw} {IsZipped}"));

    /// <summary>Whether its files refer to another bundle, be it by way of others.</summary>
    public bool Reaches(PlannedBundle other)
    {
        var seen = new HashSet<PlannedBundle>(Needs);
        var open = new Stack<PlannedBundle>(seen);
        while (open.TryPop(out PlannedBundle? next))
        {
            if (next == other)
                return true;
            foreach (PlannedBundle further in next.Needs)
            {
                if (seen.Add(further))
                    open.Push(further);
            }
        }

        return false;
    }
}
