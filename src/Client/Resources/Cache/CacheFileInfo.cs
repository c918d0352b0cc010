namespace BrennAsset;

/// <summary>Reads and writes the info file that holds a data file's CRC and size.</summary>
public static class CacheFileInfo
{
    private static readonly BufferWriter SharedBuffer = new(1024);

    public static void WriteInfoToFile(string filePath, string dataFileCRC, long dataFileSize)
    {
        SharedBuffer.Clear();
        SharedBuffer.WriteUTF8(dataFileCRC);
        SharedBuffer.WriteUInt64((ulong)dataFileSize);
        using FileStream file = File.Create(filePath);
        SharedBuffer.WriteToStream(file);
    }

    public static void ReadInfoFromFile(string filePath, out string dataFileCRC, out long dataFileSize)
    {
        var buffer = new BufferReader(File.ReadAllBytes(filePath));
        dataFileCRC = buffer.ReadUTF8();
        dataFileSize = (long)buffer.ReadUInt64();
    }
}
