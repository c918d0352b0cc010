using System.Globalization;
using BrennAsset;
using Builder.Models;
using QUON.Resource;

namespace Builder;

/// <summary>Turns source content and assemblies into the packages that the client downloads. Equal input makes equal files.</summary>
public static class ContentBuilder
{
    public static BuildResult Build(BuildSettings settings)
    {
        if (!Directory.Exists(settings.Content))
            throw new ContentException($"There is no content at {settings.Content}.");
        var warnings = new List<string>();
        string[] names = [BrennAssetDefine.MainPackageName, BrennAssetDefine.CorvoPackageName];
        WarnOfSkippedFiles(settings.Content, names, warnings);
        return new BuildResult([.. names.Select(name => Build(name, settings, warnings))], warnings);
    }

    private static BuiltPackage Build(string name, BuildSettings settings, List<string> warnings)
    {
        string folder = Path.Combine(settings.Content, name);
        List<SourceFile> sources = new ModelImporter(SourceFile.ReadFolder(folder), warnings).Import();
        if (name == BrennAssetDefine.MainPackageName)
            sources.AddRange(GameCode.Read(settings.Code));
        var plan = new BundlePlan(name, sources, BundleRule.ReadAll(Path.Combine(folder, BundleRule.FileName)), warnings);
        if (name == BrennAssetDefine.MainPackageName && settings.RequiresStartupTemplate)
            CheckStartupTemplate(plan, folder);
        var (files, written) = new BundleStore(Path.Combine(settings.Work, name)).Fill(plan.Bundles);
        PackageManifest manifest = ManifestMaker.Make(name, plan, files, settings.NameStyle);

        string version = VersionOf(settings.Version, manifest);
        if (settings.Server is { } server)
        {
            string target = Path.Combine(server, BrennAssetDefine.Android, settings.Environment, name);
            Copy(plan, files, settings.NameStyle, target, static _ => true);
            ManifestFile.WriteZip(manifest, version, target);
        }

        if (settings.Application is { } application)
        {
            string target = Path.Combine(application, name);
            Copy(plan, files, settings.NameStyle, target, static bundle => bundle.IsBuiltIn);
            ManifestFile.Write(manifest, settings.ApplicationVersion, target);
        }

        return new BuiltPackage(name, version, manifest, written);
    }

    private static void WarnOfSkippedFiles(string content, string[] packages, List<string> warnings)
    {
        foreach (string entry in VisibleNames(Directory.EnumerateFileSystemEntries(content)))
        {
            if (!packages.Contains(entry) || !Directory.Exists(Path.Combine(content, entry)))
            {
                warnings.Add($"{entry} is skipped: the content folder holds only the packages {string.Join(" and ", packages)}.");
                continue;
            }

            foreach (string file in VisibleNames(Directory.EnumerateFiles(Path.Combine(content, entry))).Where(file => file != BundleRule.FileName))
                warnings.Add($"{entry}/{file} is skipped: move it to {entry}/{BrennAssetDefine.BRENNASSETS_BUILDIN_PATH}<Kind>/.");
        }

        static IEnumerable<string> VisibleNames(IEnumerable<string> paths) =>
            paths.Select(path => Path.GetFileName(path)).Where(name => !name.StartsWith('.')).Order(StringComparer.Ordinal);
    }

    private static void CheckStartupTemplate(BundlePlan plan, string folder)
    {
        string? address = PathHelper.GetAddressKey(GameInitState.InitTemplateName, ResourceType.ModelTemplate);
        if (plan.Assets.Any(asset => asset.Address == address && asset.File.Extension == ".template"))
            return;
        string path = $"{folder}/{BrennAssetDefine.BRENNASSETS_BUILDIN_PATH}{ResourceType.ModelTemplate}/{GameInitState.InitTemplateName}.template";
        throw new ContentException($"The start-up template is missing: the client starts the game by instantiating {path}. See docs/your-game.md.");
    }

    private static void Copy(BundlePlan plan, BuiltFile[] files, int nameStyle, string target, Func<PlannedBundle, bool> wanted)
    {
        Directory.CreateDirectory(target);
        // Identical files are one bundle in the manifest, under the first one's name.
        foreach (var equal in plan.Bundles.Zip(files).GroupBy(pair => pair.Second.Hash).Where(equal => equal.Any(pair => wanted(pair.First))))
        {
            var (bundle, file) = equal.First();
            // The name contains the hash, so an existing file of the right size is up to date.
            string path = Path.Combine(target, ManifestTools.GetRemoteBundleFileName(nameStyle, bundle.Name, Path.GetExtension(bundle.Name), file.Hash));
            if (!File.Exists(path) || new FileInfo(path).Length != file.Size)
                File.Copy(file.Path, path, overwrite: true);
        }
    }

    private static string VersionOf(string pattern, PackageManifest manifest)
    {
        if (!pattern.EndsWith('*'))
            return pattern;
        ulong number = Convert.ToUInt64(HashUtility.BytesMD5(ManifestFile.Bytes(manifest, ""))[..12], 16);
        return pattern[..^1] + number.ToString(CultureInfo.InvariantCulture);
    }
}
