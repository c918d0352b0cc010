namespace BrennAsset;

/// <summary>Reads a manifest file, record by record.</summary>
internal sealed class ManifestReader(byte[] data)
{
    // What the shortest records take: no file has more of them than fit in.
    private const int ShortestAsset = 12, ShortestBundle = 22;

    private readonly BufferReader _buffer = new(data);

    public bool ReadSign() => _buffer.ReadUInt32() == BrennAssetSettings.ManifestFileSign;

    /// <summary>Empty when the file has the version that this client reads.</summary>
    public string ReadVersion(out string version)
    {
        version = _buffer.ReadUTF8();
        return version == BrennAssetSettings.ManifestFileVersion ? ""
            : $"The manifest file version are not compatible : {version} != {BrennAssetSettings.ManifestFileVersion}";
    }

    public PackageManifest ReadHeader(string version) => new()
    {
        FileVersion = version,
        EnableAddressable = _buffer.ReadBool(),
        OutputNameStyle = _buffer.ReadInt32(),
        PackageName = _buffer.ReadUTF8(),
        PackageVersion = _buffer.ReadUTF8(),
    };

    /// <summary>Makes room for the assets and gives their number.</summary>
    public int ReadAssetCount(PackageManifest manifest)
    {
        int count = ReadCount(ShortestAsset);
        manifest.AssetList = new(count);
        manifest.AssetDic = new(count);
        return count;
    }

    public int ReadBundleCount(PackageManifest manifest)
    {
        int count = ReadCount(ShortestBundle);
        manifest.BundleList = new(count);
        manifest.BundleDic = new(count);
        return count;
    }

    public PackageAsset ReadAsset() => new()
    {
        Address = _buffer.ReadUTF8(),
        AssetPath = _buffer.ReadUTF8(),
        AssetTags = _buffer.ReadUTF8Array(),
        BundleID = _buffer.ReadInt32(),
        DependIDs = _buffer.ReadInt32Array(),
    };

    public PackageBundle ReadBundle() => new()
    {
        BundleName = _buffer.ReadUTF8(),
        FileHash = _buffer.ReadUTF8(),
        FileCRC = _buffer.ReadUTF8(),
        FileSize = _buffer.ReadInt64(),
        IsRawFile = _buffer.ReadBool(),
        LoadMethod = (EBundleLoadMethod)_buffer.ReadByte(),
        Tags = _buffer.ReadUTF8Array(),
        ReferenceIDs = _buffer.ReadInt32Array(),
    };

    private int ReadCount(int shortest)
    {
        int count = _buffer.ReadInt32();
        if (count < 0 || count > _buffer.Remaining / shortest)
            throw new InvalidDataException($"The manifest claims {count} records and has {_buffer.Remaining} bytes left for them.");
        return count;
    }
}
