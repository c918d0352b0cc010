using System.Globalization;
using BrennAsset;
using Builder.Models;
using QUON.Resource;
using Version = QUON.Common.Version;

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
        PackedPackage[] packages = [.. names.Select(name => Pack(name, settings, warnings))];
        // Both packages are complete and checked before the first file is published.
        foreach (PackedPackage package in packages)
            CheckPublished(package, settings);
        foreach (PackedPackage package in packages)
            Publish(package, settings);
        return new BuildResult([.. packages.Select(package => package.Result)], warnings);
    }

    private static PackedPackage Pack(string name, BuildSettings settings, List<string> warnings)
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
        return new PackedPackage(plan, files, new BuiltPackage(name, VersionOf(settings, manifest), manifest, written));
    }

    /// <summary>Refuses to replace a published version: clients that have its manifest don't fetch it again, so players would get different content.</summary>
    private static void CheckPublished(PackedPackage package, BuildSettings settings)
    {
        var (name, version, manifest, _) = package.Result;
        if (ServerFolder(name, settings) is { } folder && ManifestFile.ReadZip(name, version, folder) is { } published
            && !published.AsSpan().SequenceEqual(ManifestFile.Bytes(manifest, version)))
            throw new ContentException(
                $"{name} {version} is already published in {folder}, with other content. Clients don't fetch a version twice: use a new --version.");
    }

    private static void Publish(PackedPackage package, BuildSettings settings)
    {
        var (name, version, manifest, _) = package.Result;
        string? target = null;
        try
        {
            target = ServerFolder(name, settings);
            if (target != null)
            {
                Copy(package, settings.NameStyle, target, static _ => true);
                ManifestFile.WriteZip(manifest, version, target);
            }

            if (settings.Application is { } application)
            {
                target = Path.Combine(application, name);
                Copy(package, settings.NameStyle, target, static bundle => bundle.IsBuiltIn);
                ManifestFile.Write(manifest, settings.ApplicationVersion, target);
            }
        }
        // "No space left on device" doesn't say which device.
        catch (IOException e)
        {
            throw new IOException($"Writing to {target} failed: {e.Message}", e);
        }
    }

    private static string? ServerFolder(string package, BuildSettings settings) =>
        settings.Server is { } server ? Path.Combine(server, BrennAssetDefine.Android, settings.Environment, package) : null;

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
        if (!Directory.Exists(folder))
            throw new ContentException($"There is no folder {folder}: the content folder is the one that contains the packages Main and Corvo.");
        string path = $"{folder}/{BrennAssetDefine.BRENNASSETS_BUILDIN_PATH}{ResourceType.ModelTemplate}/{GameInitState.InitTemplateName}.template";
        throw new ContentException($"The start-up template is missing: the client starts the game by instantiating {path}. See docs/your-game.md.");
    }

    private static void Copy(PackedPackage package, int nameStyle, string target, Func<PlannedBundle, bool> wanted)
    {
        Directory.CreateDirectory(target);
        // Identical files are one bundle in the manifest, under the first one's name.
        foreach (var equal in package.Plan.Bundles.Zip(package.Files).GroupBy(pair => pair.Second.Hash).Where(equal => equal.Any(pair => wanted(pair.First))))
        {
            var (bundle, file) = equal.First();
            // The name contains the hash, so an existing file of the right size is up to date.
            string path = Path.Combine(target, ManifestTools.GetRemoteBundleFileName(nameStyle, bundle.Name, Path.GetExtension(bundle.Name), file.Hash));
            if (!File.Exists(path) || new FileInfo(path).Length != file.Size)
                File.Copy(file.Path, path, overwrite: true);
        }
    }

    private static string VersionOf(BuildSettings settings, PackageManifest manifest)
    {
        string version = settings.Version;
        if (version.EndsWith('*'))
        {
            ulong number = Convert.ToUInt64(HashUtility.BytesMD5(ManifestFile.Bytes(manifest, ""))[..12], 16);
            version = version[..^1] + number.ToString(CultureInfo.InvariantCulture);
        }

        string own = settings.ApplicationVersion;
        if (Parse(version, settings.Version) < Parse(own, own) && settings is { Server: not null, Application: not null })
            throw new ContentException($"The version on the server, {version}, is older than the client's own, {own}: the client would ignore it.");
        return version;

        static Version Parse(string version, string setting) => Version.TryParse(version, out Version? parsed) ? parsed
            : throw new ContentException($"{setting} is no version: it takes two to four numbers, such as 1.0.2, and only the fourth can be *.");
    }

    private sealed record PackedPackage(BundlePlan Plan, BuiltFile[] Files, BuiltPackage Result);
}
