namespace Builder;

/// <summary>Finds the files of a package by the names that content uses. The client finds the same ones.</summary>
internal sealed class FileNames
{
    private readonly Dictionary<string, SourceFile> byPath = new(StringComparer.OrdinalIgnoreCase);
    private readonly ILookup<string, SourceFile> byName;

    public FileNames(List<SourceFile> files)
    {
        byName = files.ToLookup(file => file.Name, StringComparer.OrdinalIgnoreCase);
        foreach (SourceFile file in files)
        {
            if (!byPath.TryAdd(file.Path, file))
                throw new ContentException($"{byPath[file.Path].Path} and {file.Path} differ by case only.");
        }
    }

    public IEnumerable<string> All => byName.Select(files => files.Key);

    /// <summary>Finds a file by its path or its bare name; of several with that name, the one beside the file that refers to it.</summary>
    public SourceFile? Find(SourceFile from, string name)
    {
        if (byPath.TryGetValue(name, out SourceFile? exact))
            return exact;
        SourceFile[] named = [.. byName[name]];
        return named.Length <= 1 ? named.FirstOrDefault() : named.FirstOrDefault(file => file.Folder == from.Folder)
            ?? throw new ContentException(
                $"{from.Path} refers to {name}, but several files have that name. Write {string.Join(" or ", named.Select(file => "@" + file.Path))}.");
    }
}
