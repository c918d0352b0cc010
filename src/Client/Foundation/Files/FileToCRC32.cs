using System.IO.Hashing;

/// <summary>CRC-32 checksums of files smaller than 50 MiB.</summary>
public static class FileToCRC32
{
    /// <summary>The standard CRC-32 lookup table, for game code.</summary>
    public static readonly uint[] Crc32Table = MakeTable();

    private const int SizeLimit = 52_428_800;

    /// <summary>The checksum in upper-case hex; "-" for a file that is missing or too large.</summary>
    public static string GetFileCRC32Str(string? filePath) => CanRead(filePath) ? Compute(filePath).ToString("X") : "-";

    /// <summary>The checksum; 0 for a file that is missing, empty or too large.</summary>
    public static uint GetFileCRC32Int(string? filePath) => CanRead(filePath) ? Compute(filePath) : 0;

    private static bool CanRead([NotNullWhen(true)] string? path) =>
        !string.IsNullOrEmpty(path) && new FileInfo(path) is { Exists: true, Length: < SizeLimit };

    private static uint Compute(string path)
    {
        using FileStream file = File.OpenRead(path);
        var crc = new Crc32();
        crc.Append(file);
        return crc.GetCurrentHashAsUInt32();
    }

    private static uint[] MakeTable()
    {
        var table = new uint[256];
        for (uint i = 0; i < table.Length; i++)
        {
            uint entry = i;
            for (int bit = 0; bit < 8; bit++)
                entry = (entry & 1) != 0 ? entry >> 1 ^ 0xEDB88320 : entry >> 1;
            table[i] = entry;
        }

        return table;
    }
}
