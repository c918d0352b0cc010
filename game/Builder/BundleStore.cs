using System.IO.Compression;
using System.Runtime.ExceptionServices;
using System.Text.Json;
using BrennAsset;
using Engine.Assets;

namespace Builder;

/// <summary>The build cache of one package: a bundle is rebuilt only when its sources have changed.</summary>
internal sealed class BundleStore(string folder)
{
    private static readonly DateTimeOffset fixedTime = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);

    private readonly string listPath = Path.Combine(folder, "built.json");

    /// <summary>Builds the missing and changed bundles. Returns the files in bundle order, and the number that were written.</summary>
    public (BuiltFile[] Files, int Written) Fill(IReadOnlyList<PlannedBundle> bundles)
    {
        Directory.CreateDirectory(folder);
        Dictionary<string, BuiltFile> former = ReadList();
        BuiltFile[] files = [.. bundles.Select(bundle => Unchanged(bundle, former)!)];
        int[] changed = [.. Enumerable.Range(0, files.Length).Where(i => files[i] is null)];
        foreach (SourceFile asset in changed.Where(i => !bundles[i].IsRaw).SelectMany(i => bundles[i].Files))
            AssetCheck.Check(asset);
        try
        {
            Parallel.ForEach(changed, new ParallelOptions { MaxDegreeOfParallelism = 4 }, i =>
            {
                string path = PathOf(bundles[i]);
                Make(bundles[i], path);
                files[i] = new BuiltFile(path, StampOf(bundles[i]), HashUtility.FileMD5(path), HashUtility.FileCRC32(path), new FileInfo(path).Length);
            });
        }
        catch (AggregateException e)
        {
            // One reason is enough, such as a full disk.
            ExceptionDispatchInfo.Throw(e.InnerExceptions[0]);
        }

        File.WriteAllText(listPath, JsonSerializer.Serialize(bundles.Zip(files).ToDictionary(pair => pair.First.Name, pair => pair.Second)));
        return (files, changed.Length);
    }

    private static string StampOf(PlannedBundle bundle) => HashUtility.StringMD5(bundle.Stamp);

    private static void Make(PlannedBundle bundle, string path)
    {
        if (bundle.IsZipped)
            WriteZip(path, bundle.Files[0]);
        else if (bundle.IsRaw)
            File.WriteAllBytes(path, bundle.Files[0].Read());
        else
            Bundle.Write(path, bundle.Files.Select(file => (file.Path, file.Read())));
    }

    private static void WriteZip(string path, SourceFile file)
    {
        using var archive = new ZipArchive(File.Create(path), ZipArchiveMode.Create);
        ZipArchiveEntry entry = archive.CreateEntry(file.Name);
        entry.LastWriteTime = fixedTime;
        using Stream stream = entry.Open();
        stream.Write(file.Read());
    }

    private string PathOf(PlannedBundle bundle) => Path.Combine(folder, bundle.Name);

    /// <summary>The bundle's file from the last build, or null when it has to be made.</summary>
    private BuiltFile? Unchanged(PlannedBundle bundle, Dictionary<string, BuiltFile> former) =>
        former.GetValueOrDefault(bundle.Name) is { } present && present.Stamp == StampOf(bundle)
        && new FileInfo(PathOf(bundle)) is { Exists: true } file && file.Length == present.Size
            // The project may have been copied or moved since.
            ? present with { Path = file.FullName } : null;

    private Dictionary<string, BuiltFile> ReadList()
    {
        try
        {
            return File.Exists(listPath) ? JsonSerializer.Deserialize<Dictionary<string, BuiltFile>>(File.ReadAllText(listPath)) ?? [] : [];
        }
        catch (JsonException)
        {
            // An interrupted run left a truncated list: rebuild everything.
            return [];
        }
    }
}

/// <summary>A bundle's file as it was built.</summary>
/// <param name="Stamp">The fingerprint of the sources that it was built from.</param>
internal sealed record BuiltFile(string Path, string Stamp, string Hash, string Crc, long Size);
