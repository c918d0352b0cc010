namespace BrennAsset;

/// <summary>Reads a manifest file, record by record.</summary>
internal sealed class ManifestReader(byte[] data)
{
    // Minimum record sizes in bytes, used to reject a record count that the file can't hold.
    private const int MinAssetSize = 12, MinBundleSize = 22;

    private readonly BufferReader buffer = new(data);
    // The tags of the last bundle and their bytes. Most bundles have the same as the one before, and share them.
    private ReadOnlyMemory<byte> tagBytes = new byte[sizeof(ushort)];
    private string[] tags = [];

    public bool ReadSign() => buffer.ReadUInt32() == BrennAssetSettings.ManifestFileSign;

    /// <summary>Reads the format version. Returns an error text if this client doesn't support it, else an empty string.</summary>
    public string ReadVersion(out string version)
    {
        version = buffer.ReadUTF8();
        return version == BrennAssetSettings.ManifestFileVersion ? ""
            : $"The manifest file version are not compatible : {version} != {BrennAssetSettings.ManifestFileVersion}";
    }

    public PackageManifest ReadHeader(string version) => new()
    {
        FileVersion = version,
        EnableAddressable = buffer.ReadBool(),
        OutputNameStyle = buffer.ReadInt32(),
        PackageName = buffer.ReadUTF8(),
        PackageVersion = buffer.ReadUTF8(),
    };

    /// <summary>Reads the number of assets and sizes the manifest's collections for it. The manifest keeps the file's data.</summary>
    public int ReadAssetCount(PackageManifest manifest)
    {
        int count = ReadCount(MinAssetSize);
        manifest.FileAssets = new ManifestAssets(data, count);
        return count;
    }

    public int ReadBundleCount(PackageManifest manifest)
    {
        int count = ReadCount(MinBundleSize);
        manifest.BundleList = new(count);
        manifest.BundleDic = new(count);
        return count;
    }

    public void ReadAsset(PackageManifest manifest) => manifest.FileAssets!.Add(buffer);

    public PackageBundle ReadBundle() => new()
    {
        BundleName = buffer.ReadUTF8(),
        FileHash = buffer.ReadUTF8(),
        FileCRC = buffer.ReadUTF8(),
        FileSize = buffer.ReadInt64(),
        IsRawFile = buffer.ReadBool(),
        LoadMethod = (EBundleLoadMethod)buffer.ReadByte(),
        Tags = ReadTags(),
        ReferenceIDs = buffer.ReadInt32Array(),
    };

    private string[] ReadTags()
    {
        if (buffer.SkipIfNext(tagBytes.Span))
            return tags;
        int start = buffer.Position;
        tags = buffer.ReadUTF8Array();
        tagBytes = data.AsMemory(start..buffer.Position);
        return tags;
    }

    private int ReadCount(int minRecordSize)
    {
        int count = buffer.ReadInt32();
        if (count < 0 || count > buffer.Remaining / minRecordSize)
            throw new InvalidDataException($"The manifest claims {count} records and has {buffer.Remaining} bytes left for them.");
        return count;
    }
}
