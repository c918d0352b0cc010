using BrennAsset;
using Engine.Hosting;
using QUON.Resource;
using SkiaSharp;

namespace Builder;

/// <summary>Assigns each source file a bundle and an address, and finds the dependencies between the bundles.</summary>
public sealed class BundlePlan
{
    // About the sizes of joined bundles, with a share of what they need, and of the parts of a split one.
    private const int JoinedSize = 1_000_000, PartSize = 2_000_000;

    private static readonly HashSet<string> shaderParts = [".shader", ".shadervariants", ".vert", ".frag", ".glsl"];

    private static readonly HashSet<ResourceType> textKinds = [ResourceType.BinaryData, ResourceType.ScriptObject, ResourceType.Video];

    private readonly string package;

    // The client asks for these bundles by name.
    private readonly string shaders, texts;
    private readonly List<SourceFile> files;
    private readonly Dictionary<string, PlannedBundle> byName = [];
    private readonly Dictionary<SourceFile, PlannedBundle> byFile = [];
    private readonly Dictionary<string, (string? Name, long Size)> groups = [];
    private readonly Dictionary<SourceFile, BundleRule> ruleOf;
    private readonly References references;
    private readonly ILookup<SourceFile, SourceFile> referrers;
    private readonly Dictionary<SourceFile, SourceFile> owners = [];
    private readonly List<string> warnings;

    public BundlePlan(string package, List<SourceFile> files, BundleRule[] rules, List<string> warnings)
    {
        this.package = package;
        shaders = BrennAssetDefine.GetShaderBundleName(package).ToLowerInvariant();
        texts = BrennAssetDefine.GetBTreeBundleName(package).ToLowerInvariant();
        this.files = files;
        this.warnings = warnings;
        ruleOf = files.ToDictionary(file => file, file => BundleRule.For(file.Path, rules, Basis(file)));
        references = new References(files, [.. files.Where(file => ruleOf[file].Raw == true)], warnings);
        referrers = files.SelectMany(file => references.Of(file).Select(used => (used, file))).ToLookup(use => use.used, use => use.file);
        // Owners come first: a bundle has the name and the rules of its first file.
        foreach (SourceFile file in files.OrderBy(file => references.Of(file).Count == 0).ThenBy(file => OwnerOf(file) != file))
            Place(file);
        FindNeeds();
        MergeCycles();
        JoinSmall();
        Bundles = [.. byName.Values.OrderBy(bundle => bundle.Name, StringComparer.Ordinal)];
        Assets = [.. GiveAddresses().OrderBy(asset => asset.File.Path, StringComparer.Ordinal)];
        WarnOfFilesWithoutUse();
        foreach (BundleRule rule in rules.Where(rule => rule.Path.Length > 0 && !files.Exists(file => rule.AppliesTo(file.Path))))
            warnings.Add($"{package}/{BundleRule.FileName} has a rule for {rule.Path}, but there is no such file or folder in {package}.");
    }

    public IReadOnlyList<PlannedBundle> Bundles { get; }

    public IReadOnlyList<PlannedAsset> Assets { get; }

    /// <summary>The resource type, from the folder below "Assets/BrennAssets", and the name within it; null for files elsewhere.</summary>
    private static (ResourceType Kind, string Name)? KindOf(string path)
    {
        if (path.StartsWith(PackageAsset.WAVRO_TAR_PATH, StringComparison.Ordinal))
            return (ResourceType.BinaryData, path[PackageAsset.WAVRO_TAR_PATH.Length..]);
        if (!path.StartsWith(BrennAssetDefine.BRENNASSETS_BUILDIN_PATH, StringComparison.Ordinal))
            return null;
        string rest = path[BrennAssetDefine.BRENNASSETS_BUILDIN_PATH.Length..];
        int slash = rest.IndexOf('/');
        return slash > 0 && char.IsLetter(rest[0]) && Enum.TryParse(rest[..slash], out ResourceType kind) ? (kind, rest[(slash + 1)..]) : null;
    }

    private static string AddressOf(string path) => KindOf(path) is var (kind, name) ? PathHelper.GetAddressKey(name, kind)! : path.ToLowerInvariant();

    private BundleRule Basis(SourceFile file) => new()
    {
        Raw = package == BrennAssetDefine.MainPackageName && KindOf(file.Path)?.Kind is ResourceType.BinaryData or ResourceType.Video,
        // The client never releases it, nor what shares its bundle.
        Alone = Path.GetFileNameWithoutExtension(file.Path) == GameInitState.InitTemplateName ? true : null,
    };

    /// <summary>The file through which alone others need this one, such as the scene for its own images; the file itself if there is none.</summary>
    private SourceFile OwnerOf(SourceFile file)
    {
        if (owners.TryGetValue(file, out SourceFile? owner))
            return owner;
        // Until it is known, for files that refer to each other.
        owners[file] = file;
        // Their bundle is given. If what they need were in their user's, the two would need each other.
        if (ruleOf[file].Alone != null || shaderParts.Contains(file.Extension))
            return file;
        SourceFile[] all = [.. referrers[file].Select(OwnerOf).Distinct().Take(2)];
        return owners[file] = all is [var only] && ruleOf[only].Shipping == ruleOf[file].Shipping ? only : file;
    }

    private void Place(SourceFile file)
    {
        BundleRule rule = ruleOf[file];
        string name = BundleName(file);
        if (!byName.TryGetValue(name, out PlannedBundle? bundle))
            byName.Add(name, bundle = new PlannedBundle(name, rule));
        else if (bundle.IsRaw)
            throw new ContentException($"{bundle.Files[0].Path} and {file.Path} would both be the file {name}.");
        else if (bundle.Rule.Shipping != rule.Shipping)
            warnings.Add(
                $"{file.Path} goes by the rules of {bundle.Files[0].Path}, with which it shares the bundle {name}: give it \"alone\" to have its own.");
        bundle.Files.Add(file);
        byFile.Add(file, bundle);
    }

    private void FindNeeds()
    {
        foreach (PlannedBundle bundle in byName.Values)
        {
            bundle.Needs.Clear();
            bundle.Needs.UnionWith(bundle.Files.SelectMany(references.Of).Select(needed => byFile[needed]).Where(other => other != bundle));
        }
    }

    /// <summary>
    /// Players download one bundle after another, so small ones are joined if they need almost the same: it all stays loaded while one of them is used. Each
    /// comes after all that it needs, so neighbours can be joined without needing each other.
    /// </summary>
    private void JoinSmall()
    {
        Dictionary<PlannedBundle, long> weights = byName.Values.ToDictionary(bundle => bundle, bundle => bundle.Files.Sum(Weight));
        Dictionary<PlannedBundle, int> heights = [];
        var all = byName.Values.Select(bundle => (Bundle: bundle, Needed: bundle.FindAllNeeds())).OrderBy(one => one.Needed.Count).ToArray();
        Dictionary<PlannedBundle, int> users = all.SelectMany(one => one.Needed).CountBy(other => other).ToDictionary();
        foreach (var (bundle, _) in all)
            heights.Add(bundle, bundle.Needs.Select(other => heights[other] + 1).DefaultIfEmpty().Max());

        PlannedBundle? last = null;
        HashSet<PlannedBundle> different = [];
        long total = 0;
        // Those that need the same large ones become neighbours.
        foreach (var (bundle, needed) in all.OrderBy(one => users.ContainsKey(one.Bundle) ? heights[one.Bundle] : int.MaxValue)
            .ThenBy(one => IsFixed(one.Bundle)).ThenBy(one => one.Bundle.Rule.Shipping, StringComparer.Ordinal)
            .ThenBy(one => string.Join('|', one.Needed.OrderByDescending(other => weights[other]).Take(2).Select(other => other.Name)), StringComparer.Ordinal)
            .ThenBy(one => one.Bundle.Name, StringComparer.Ordinal))
        {
            different.SymmetricExceptWith(needed);
            // What many need is often loaded anyway, so it counts for less.
            long size = weights[bundle] + different.Sum(other => 2 * weights[other] / users[other]);
            total += size;
            if (last == null || IsFixed(bundle) || CategoryOf(last) != CategoryOf(bundle) || IsStart(bundle.Name, size, total, JoinedSize))
                (last, total) = (bundle, weights[bundle]);
            else
                Merge(bundle, last);
            different = needed;
        }

        FindNeeds();

        (bool, bool, string) CategoryOf(PlannedBundle bundle) => (users.ContainsKey(bundle), IsFixed(bundle), bundle.Rule.Shipping);
    }

    private bool IsFixed(PlannedBundle bundle) => bundle.Rule.Alone != null || bundle.IsRaw || bundle.Name == shaders || bundle.Name == texts;

    /// <summary>A file's length. An image counts for at least a 16th of its memory: a plain one is small in the package only.</summary>
    private static long Weight(SourceFile file) =>
        file.Extension is ".png" or ".jpg" or ".jpeg" ? Math.Max(file.Size, SKBitmap.DecodeBounds(file.Read()).BytesSize64 / 16) : file.Size;

    /// <summary>
    /// Whether a new bundle starts here, since the last one would grow to the total size. Names and sizes decide, so a new file changes only the bundles around
    /// it.
    /// </summary>
    private static bool IsStart(string name, long size, long total, int averageSize) =>
        total > 2 * averageSize || total > averageSize / 2 && Convert.ToUInt32(HashUtility.StringMD5(name)[..8], 16) % (averageSize / 2) < size;

    private void Merge(PlannedBundle bundle, PlannedBundle into)
    {
        into.Absorb(bundle);
        byName.Remove(bundle.Name);
        foreach (SourceFile file in bundle.Files)
            byFile[file] = into;
    }

    /// <summary>The client keeps a bundle loaded while one that refers to it is: bundles in a cycle could never be unloaded, so they become one.</summary>
    private void MergeCycles()
    {
        var cyclic = byName.Values.Select(bundle => (Bundle: bundle, Needed: bundle.FindAllNeeds())).Where(one => one.Needed.Contains(one.Bundle))
            .OrderBy(one => one.Bundle.Name != shaders).ThenBy(one => one.Bundle.Name, StringComparer.Ordinal).ToList();
        foreach (var (bundle, needed) in cyclic)
        {
            PlannedBundle first = cyclic.First(other => needed.Contains(other.Bundle) && other.Needed.Contains(bundle)).Bundle;
            if (first == bundle)
                continue;
            if (first.Rule.Shipping != bundle.Rule.Shipping)
                warnings.Add($"The bundles {first.Name} and {bundle.Name} refer to each other and are merged, with the rules of both.");
            Merge(bundle, first);
        }

        FindNeeds();
    }

    private string BundleName(SourceFile file)
    {
        if (ruleOf[file].Raw == true)
            return BrennAssetDefine.GetBundleName(
                package, StringUtility.RemoveExtension(file.Path), file.Extension.Length > 1 ? file.Extension[1..] : BrennAssetDefine.BytesExtensions);
        if (shaderParts.Contains(file.Extension))
            return shaders;
        string folder = BrennAssetDefine.GetBundleName(package, file.Folder, BrennAssetDefine.BundleExtensions[1..]);
        return folder == texts ? texts : BrennAssetDefine.GetBundleName(package, GroupOf(file), BrennAssetDefine.BundleExtensions[1..]);
    }

    /// <summary>
    /// A bundle stays in memory with all that its files refer to. So a file shares that of its owner, which is named after its first file.
    /// </summary>
    private string GroupOf(SourceFile file)
    {
        if (ruleOf[file].Alone == false)
            return file.Folder;
        string group = OwnerOf(file).Path;
        var (name, size) = groups.GetValueOrDefault(group);
        // A changed file costs players its whole bundle, so files that refer to no others are spread over several.
        size += file.Size;
        if (name == null || references.Of(file).Count == 0 && IsStart(file.Path, file.Size, size, PartSize))
            (name, size) = (file.Path, file.Size);
        groups[group] = (name, size);
        return name;
    }

    /// <summary>Of files that share a name, such as an image and its import settings, the one that references the others gets the address.</summary>
    private IEnumerable<PlannedAsset> GiveAddresses()
    {
        foreach (var group in files.GroupBy(file => AddressOf(file.Path)))
        {
            SourceFile[] named = [.. group.Where(file => !group.Any(other => other != file && references.Of(other).Contains(file)))];
            if (named.Length != 1)
                throw new ContentException($"All of these would be asked for as {group.Key}: {string.Join(", ", group.Select(file => file.Path))}.");
            foreach (SourceFile file in group)
                yield return new PlannedAsset(file, file == named[0] ? group.Key : file.Path.ToLowerInvariant(), byFile[file], NeedsOf(file));
        }
    }

    /// <summary>Finds files that the game can't load. References reach any file; shaders and configuration texts are found by bundle.</summary>
    private void WarnOfFilesWithoutUse()
    {
        foreach (SourceFile file in files)
        {
            if (referrers.Contains(file) || shaderParts.Contains(file.Extension) || byFile[file].Name == texts)
                continue;
            if (KindOf(file.Path) is not var (kind, name))
                warnings.Add($"{package}/{file.Path} can't be loaded by name, and no file refers to it: move it to "
                    + $"{package}/{BrennAssetDefine.BRENNASSETS_BUILDIN_PATH}<Kind>/, where <Kind> is a ResourceType such as Texture or ModelTemplate.");
            else if (PathHelper.GetAddressKey(StringUtility.RemoveExtension(name), kind) != AddressOf(file.Path))
                warnings.Add(
                    $"{package}/{file.Path} is only found with its extension, because its name has another dot or begins with \"{kind}_\": rename it.");
            else if (!textKinds.Contains(kind) && AssetFormats.IsText(file.Extension))
                warnings.Add($"{package}/{file.Path} loads as plain text: \"{file.Extension}\" is none of the formats in docs/content.md.");
        }
    }

    /// <summary>The other bundles that a file needs, directly or not: the client doesn't follow chains itself.</summary>
    private List<PlannedBundle> NeedsOf(SourceFile file) =>
        [.. WithReferenced(file).Select(needed => byFile[needed]).Distinct().Where(bundle => bundle != byFile[file])
            .OrderBy(bundle => bundle.Name, StringComparer.Ordinal)];

    /// <summary>The file and all to which it refers, directly or not.</summary>
    private HashSet<SourceFile> WithReferenced(SourceFile file)
    {
        var seen = new HashSet<SourceFile> { file };
        var open = new Stack<SourceFile>(seen);
        while (open.TryPop(out SourceFile? next))
        {
            foreach (SourceFile needed in references.Of(next))
            {
                if (seen.Add(needed))
                    open.Push(needed);
            }
        }

        return seen;
    }
}
