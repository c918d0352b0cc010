namespace BrennAsset;

/// <summary>Reads and writes string dictionaries and file archives in the packages' binary format.</summary>
public static class BinaryFileUtils
{
    /// <summary>The largest file that can be written.</summary>
    internal const int WriterCapacity = 52_428_800;

    public static bool DeserializeDictionary(string filePath, [NotNullWhen(true)] out Dictionary<string, string>? infos) =>
        DeserializeDictionary(File.ReadAllBytes(filePath), out infos);

    public static bool DeserializeDictionary(byte[] bytes, [NotNullWhen(true)] out Dictionary<string, string>? infos)
    {
        infos = null;
        var buffer = new BufferReader(bytes);
        if (!ReadSign(buffer))
            return false;
        infos = [];
        for (int left = buffer.ReadInt32(); left > 0; left--)
            infos.Add(buffer.ReadUTF8(), buffer.ReadUTF8());
        return true;
    }

    public static void SerializeDictionary(string savePath, Dictionary<string, string> infos) => Write(savePath, buffer =>
    {
        buffer.WriteUInt32((uint)infos.Count);
        foreach ((string key, string value) in infos)
        {
            buffer.WriteUTF8(key);
            buffer.WriteUTF8(value);
        }
    });

    /// <summary>Writes an archive: the data block, then the index of the files in it.</summary>
    public static void SerializeToBinary(string savePath, byte[] data, Dictionary<string, BinaryFileBase.BinaryFileInfo> manifest) => Write(savePath, buffer =>
    {
        buffer.WriteInt32(data.Length);
        buffer.WriteBytes(data);
        buffer.WriteInt32(manifest.Count);
        foreach (BinaryFileBase.BinaryFileInfo info in manifest.Values)
        {
            buffer.WriteUTF8(info.m_Name);
            buffer.WriteInt64(info.m_Offset);
            buffer.WriteInt32(info.m_Length);
        }
    });

    public static bool DeserializeFromBinary(string filePath, [NotNullWhen(true)] out Dictionary<string, BinaryFileBase.BinaryFileInfo>? manifest,
        [NotNullWhen(true)] out byte[]? data) => DeserializeFromBinary(File.ReadAllBytes(filePath), out manifest, out data);

    public static bool DeserializeFromBinary(Stream stream, [NotNullWhen(true)] out Dictionary<string, BinaryFileBase.BinaryFileInfo>? manifest,
        [NotNullWhen(true)] out byte[]? data)
    {
        using var copy = new MemoryStream();
        stream.CopyTo(copy);
        return DeserializeFromBinary(copy.ToArray(), out manifest, out data);
    }

    internal static bool DeserializeFromBinary(byte[] bytes, [NotNullWhen(true)] out Dictionary<string, BinaryFileBase.BinaryFileInfo>? manifest,
        [NotNullWhen(true)] out byte[]? data)
    {
        (manifest, data) = (null, null);
        var buffer = new BufferReader(bytes);
        if (!ReadSign(buffer))
            return false;
        byte[] read = buffer.ReadBytes(buffer.ReadInt32());
        manifest = ReadEntries(buffer);
        data = read;
        return true;
    }

    internal static Dictionary<string, BinaryFileBase.BinaryFileInfo> ReadEntries(BufferReader buffer)
    {
        var entries = new Dictionary<string, BinaryFileBase.BinaryFileInfo>();
        for (int left = buffer.ReadInt32(); left > 0; left--)
        {
            string name = buffer.ReadUTF8();
            entries.Add(name, new BinaryFileBase.BinaryFileInfo(name, buffer.ReadInt64(), buffer.ReadInt32()));
        }

        return entries;
    }

    internal static bool ReadSign(BufferReader buffer)
    {
        if (buffer.ReadUInt32() == BrennAssetSettings.ManifestFileSign)
            return true;
        BrennLogger.Error("Deserialize Invalid Binary File !");
        return false;
    }

    /// <summary>Serializes into memory first, so that an error leaves the old file intact.</summary>
    internal static void Write(string savePath, Action<BufferWriter> content)
    {
        var buffer = new BufferWriter(WriterCapacity);
        buffer.WriteUInt32(BrennAssetSettings.ManifestFileSign);
        content(buffer);
        using var bytes = new MemoryStream();
        buffer.WriteToStream(bytes);
        FileUtility.CreateFile(savePath, bytes.ToArray());
    }
}
