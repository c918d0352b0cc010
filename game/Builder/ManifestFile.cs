using System.IO.Compression;
using BrennAsset;

namespace Builder;

/// <summary>Serializes package manifests in the client's binary format.</summary>
public static class ManifestFile
{
    // Longer than any record can be.
    private const int RecordCapacity = 1 << 21;

    private static readonly DateTimeOffset fixedTime = new(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);

    /// <summary>A manifest's file name without extension.</summary>
    public static string NameOf(string package, string version) => $"PackageManifest_{package}_{version}";

    /// <summary>Writes the plain manifest that ships with the client.</summary>
    public static void Write(PackageManifest manifest, string version, string folder)
    {
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(Path.Combine(folder, NameOf(manifest.PackageName, version) + ".bytes"), Bytes(manifest, version));
    }

    /// <summary>Writes the zipped manifest for the content server.</summary>
    public static void WriteZip(PackageManifest manifest, string version, string folder)
    {
        string name = NameOf(manifest.PackageName, version), path = Path.Combine(folder, name + ".zip");
        Directory.CreateDirectory(folder);
        using (var archive = new ZipArchive(File.Create(path + ".tmp"), ZipArchiveMode.Create))
        {
            ZipArchiveEntry entry = archive.CreateEntry(name + ".bytes");
            entry.LastWriteTime = fixedTime;
            using Stream stream = entry.Open();
            stream.Write(Bytes(manifest, version));
        }

        // The server may be running: clients must never get half a manifest.
        File.Move(path + ".tmp", path, overwrite: true);
    }

    /// <summary>The manifest that <see cref="WriteZip"/> has written; null if there is none, or only a damaged one, which no client accepts.</summary>
    public static byte[]? ReadZip(string package, string version, string folder)
    {
        string name = NameOf(package, version), path = Path.Combine(folder, name + ".zip");
        if (!File.Exists(path))
            return null;
        try
        {
            using ZipArchive archive = ZipFile.OpenRead(path);
            using Stream? stream = archive.GetEntry(name + ".bytes")?.Open();
            using var content = new MemoryStream();
            stream?.CopyTo(content);
            return content.ToArray() is { Length: > 0 } bytes ? bytes : null;
        }
        catch (InvalidDataException)
        {
            return null;
        }
    }

    public static byte[] Bytes(PackageManifest manifest, string version)
    {
        var buffer = new BufferWriter(RecordCapacity);
        using var file = new MemoryStream();
        buffer.WriteUInt32(BrennAssetSettings.ManifestFileSign);
        buffer.WriteUTF8(BrennAssetSettings.ManifestFileVersion);
        buffer.WriteBool(manifest.EnableAddressable);
        buffer.WriteInt32(manifest.OutputNameStyle);
        buffer.WriteUTF8(manifest.PackageName);
        buffer.WriteUTF8(version);
        WriteRecords(file, buffer, manifest.AssetList, Write);
        WriteRecords(file, buffer, manifest.BundleList, Write);
        buffer.WriteToStream(file);
        return file.ToArray();
    }

    private static void WriteRecords<T>(Stream file, BufferWriter buffer, List<T> records, Action<BufferWriter, T> write)
    {
        buffer.WriteInt32(records.Count);
        foreach (T record in records)
        {
            buffer.WriteToStream(file);
            buffer.Clear();
            write(buffer, record);
        }
    }

    private static void Write(BufferWriter buffer, PackageAsset asset)
    {
        buffer.WriteUTF8(asset.Address);
        buffer.WriteUTF8(asset.AssetPath);
        buffer.WriteUTF8Array(asset.AssetTags);
        buffer.WriteInt32(asset.BundleID);
        buffer.WriteInt32Array(asset.DependIDs);
    }

    private static void Write(BufferWriter buffer, PackageBundle bundle)
    {
        buffer.WriteUTF8(bundle.BundleName);
        buffer.WriteUTF8(bundle.FileHash);
        buffer.WriteUTF8(bundle.FileCRC);
        buffer.WriteInt64(bundle.FileSize);
        buffer.WriteBool(bundle.IsRawFile);
        buffer.WriteByte((byte)bundle.LoadMethod);
        buffer.WriteUTF8Array(bundle.Tags);
        buffer.WriteInt32Array(bundle.ReferenceIDs);
    }
}
