namespace BrennAsset;

/// <summary>Reads a manifest file, record by record.</summary>
internal sealed class ManifestReader(byte[] data)
{
    // Minimum record sizes in bytes, used to reject a record count that the file can't hold.
    private const int MinAssetSize = 12, MinBundleSize = 22;

    private readonly BufferReader buffer = new(data);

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

    /// <summary>Reads the number of assets and sizes the manifest's collections for it.</summary>
    public int ReadAssetCount(PackageManifest manifest)
    {
        int count = ReadCount(MinAssetSize);
        manifest.AssetList = new(count);
        manifest.AssetDic = new(count);
        return count;
    }

    public int ReadBundleCount(PackageManifest manifest)
    {
        int count = ReadCount(MinBundleSize);
        manifest.BundleList = new(count);
        manifest.BundleDic = new(count);
        return count;
    }

    public PackageAsset ReadAsset() => new()
    {
        Address = buffer.ReadUTF8(),
        AssetPath = buffer.ReadUTF8(),
        AssetTags = buffer.ReadUTF8Array(),
        BundleID = buffer.ReadInt32(),
        DependIDs = buffer.ReadInt32Array(),
    };

    public PackageBundle ReadBundle() => new()
    {
        BundleName = buffer.ReadUTF8(),
        FileHash = buffer.ReadUTF8(),
        FileCRC = buffer.ReadUTF8(),
        FileSize = buffer.ReadInt64(),
        IsRawFile = buffer.ReadBool(),
        LoadMethod = (EBundleLoadMethod)buffer.ReadByte(),
        Tags = buffer.ReadUTF8Array(),
        ReferenceIDs = buffer.ReadInt32Array(),
    };

    private int ReadCount(int minRecordSize)
    {
        int count = buffer.ReadInt32();
        if (count < 0 || count > buffer.Remaining / minRecordSize)
            throw new InvalidDataException($"The manifest claims {count} records and has {buffer.Remaining} bytes left for them.");
        return count;
    }
}
