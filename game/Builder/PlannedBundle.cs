namespace Builder;

/// <summary>A bundle to be made: the files in it, and which other bundles they need.</summary>
public sealed class PlannedBundle(string name, BundleRule rule)
{
    public string Name => name;

    public BundleRule Rule { get; private set; } = rule;

    public bool IsRaw => Rule.Raw == true;

    public bool IsZipped => IsRaw && Rule.Zip == true;

    public bool IsBuiltIn => Rule.BuiltIn == true;

    public string[] Tags => Rule.Tags ?? [];

    public List<SourceFile> Files { get; } = [];

    /// <summary>The bundles that its files reference directly.</summary>
    public HashSet<PlannedBundle> Needs { get; } = [];

    /// <summary>A fingerprint of the sources and packing options, for the build cache.</summary>
    public string Stamp => string.Join('\n', Files.Select(file => $"{file.Path} {file.Stamp}").Prepend($"{IsRaw} {IsZipped}"));

    /// <summary>Takes over another bundle's files and tags; built in if either was.</summary>
    public void Absorb(PlannedBundle other)
    {
        Files.AddRange(other.Files);
        Rule = Rule with { BuiltIn = IsBuiltIn || other.IsBuiltIn, Tags = [.. Tags.Union(other.Tags)] };
    }

    /// <summary>All bundles that it needs, directly or not: itself, too, if it is in a cycle.</summary>
    public HashSet<PlannedBundle> FindAllNeeds()
    {
        var found = new HashSet<PlannedBundle>(Needs);
        var open = new Stack<PlannedBundle>(found);
        while (open.TryPop(out PlannedBundle? next))
        {
            foreach (PlannedBundle further in next.Needs)
            {
                if (found.Add(further))
                    open.Push(further);
            }
        }

        return found;
    }
}
