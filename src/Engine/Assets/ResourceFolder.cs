/*
 * Finds built-in assets by name, trying generated ones first and then the folder's files.
 * Generated assets are made on first use and kept here, while files go through the base class's
 * cache. The file index and the name lookup are each built once, so files added later are not
 * found. Enumerating a whole folder skips the generated assets and the cache.
 */
using Engine.Scene;

namespace Engine.Assets;

/// <summary>The built-in assets: the files of the resource folder, named by path without extension, and assets generated in code.</summary>
internal sealed class ResourceFolder(AssetStore store, string folder) : AssetSource(store)
{
    private readonly Dictionary<string, Func<EngineObject>> factories = [];
    private readonly Dictionary<string, EngineObject> made = [];
    private ILookup<string, string>? byName;

    public override string Label => "the built-in resources";

    public override PathIndex Index => field ??= new(Paths(folder));

    public override byte[] Read(string path, bool ahead) => File.ReadAllBytes(folder + "/" + path);

    /// <summary>Registers a generated asset, such as a primitive mesh. The factory runs on first use.</summary>
    public void Add(string name, Func<EngineObject> make) => factories.Add(name, make);

    public EngineObject? Load(Type type, string name, string? part = null)
    {
        if (part == null && factories.TryGetValue(name, out Func<EngineObject>? make))
        {
            // Runs the factory again if the earlier instance has been destroyed.
            if (!made.TryGetValue(name, out EngineObject? existing) || existing.IsPendingDestroy)
            {
                made[name] = existing = make();
                existing.Name = name;
            }

            if (type.IsInstanceOfType(existing))
                return existing;
        }

        byName ??= Index.Paths.ToLookup(WithoutExtension, StringComparer.OrdinalIgnoreCase);
        // Files that differ only in extension share a name, so "icon.json" is tried before
        // "icon.png" until one fits the type. Rejected candidates stay cached.
        foreach (string path in byName[name])
        {
            if (Get(path).As(type, part) is { } found)
                return found;
        }

        return null;
    }

    public IEnumerable<T> LoadAll<T>(string below) where T : EngineObject
    {
        // The slash keeps "ui" from matching "ui2/a.png". An empty folder name gives just "/",
        // which selects all files.
        string start = below.TrimEnd('/') + "/";
        foreach (string path in Index.Paths)
        {
            if (start.Length > 1 && !path.StartsWith(start, StringComparison.OrdinalIgnoreCase))
                continue;
            // Runs lazily, so each file is loaded only when the caller's enumeration reaches it.
            var file = new AssetFile(this, path, ahead: false);
            file.Make();
            if (file.Result.Asset is T found)
                yield return found;
            else
                file.Result.Destroy();
        }
    }

    private static string WithoutExtension(string path) => path[..^Path.GetExtension(path).Length];

    private static List<string> Paths(string folder)
    {
        if (!Directory.Exists(folder))
            return [];
        List<string> paths = [.. Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(path => Path.GetRelativePath(folder, path).Replace('\\', '/'))];
        // Enumeration order isn't guaranteed, and it would otherwise decide which of several
        // same-named files wins.
        paths.Sort(StringComparer.Ordinal);
        return paths;
    }
}
