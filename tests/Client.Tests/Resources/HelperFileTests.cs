using System.Text;
using BrennAsset;
using Engine.Application;
using Engine.Hosting;

namespace Client.Tests.Resources;

public sealed class HelperFileTests
{
    [Fact]
    public void String_dictionaries_round_trip_and_a_wrong_magic_number_is_refused()
    {
        using var host = new HeadlessHost();
        string path = $"{Folders.Temporary}/table";
        BinaryFileUtils.SerializeDictionary(path, new() { ["config.zip"] = "ab12", ["leer"] = "" });
        Assert.True(BinaryFileUtils.DeserializeDictionary(path, out Dictionary<string, string>? infos));
        Assert.Equal(new() { ["config.zip"] = "ab12", ["leer"] = "" }, infos);
        Assert.True(BinaryFileUtils.DeserializeDictionary([0x4b, 0x45, 0x56, 0, 0, 0, 0, 0], out infos));
        Assert.Empty(infos);
        Assert.False(BinaryFileUtils.DeserializeDictionary([1, 1, 1, 1, 0, 0, 0, 0], out _));
        Assert.Equal("Deserialize Invalid Binary File !", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void Archived_files_can_be_read_from_memory_and_from_the_disk()
    {
        using var host = new HeadlessHost();
        string path = $"{Folders.Temporary}/archive";
        var writer = new BinaryFileWriter(path);
        writer.Add("a", [1, 2, 3]);
        writer.Add("empty", []);
        writer.Add("b", [4]);
        writer.Add("b", [5]);
        Assert.Equal("File exits : b", Assert.Single(host.Entries).Text);
        writer.Save();

        var reader = new BinaryFileReader(path, onlyUseOnce: true);
        Assert.Equal([4], reader.ReadFile("b"));
        Assert.Equal([1, 2, 3], reader.ReadFile("a"));
        Assert.Null(reader.ReadFile("c"));
        Assert.Equal([1, 2, 3], reader.ReadFileFromMemory("a"));
        Assert.Null(reader.ReadFileFromMemory("a"));
        Assert.Equal([], reader.ReadFileFromMemory("empty")!);
        Assert.Null(reader.GetFileBytes([1, 2], "a"));
        Assert.Equal("Byte is not enouch : a", host.Entries[^1].Text);
        Assert.Throws<ArgumentException>(() => new BinaryFileBase.BinaryFileInfo("x", 0, -1));
    }

    [Fact]
    public void File_hash_lists_round_trip_without_their_tags()
    {
        using var host = new HeadlessHost();
        string path = $"{Folders.Temporary}/list";
        FileHashUtils.SerializeToBinary(path, new() { ["a/b"] = new() { m_Path = "a/b", m_Hash = "ab", m_FileName = "b", m_Tag = 7 } });
        Assert.True(FileHashUtils.DeserializeFromBinary(path, out Dictionary<string, FileHashUtils.FileHashData>? files));
        Assert.Equal(("a/b", "ab", "b", 0), (files["a/b"].m_Path, files["a/b"].m_Hash, files["a/b"].m_FileName, files["a/b"].m_Tag));
    }

    [Fact]
    public void A_crc_can_be_computed_in_parts_and_appended_to_its_data()
    {
        byte[] text = Encoding.ASCII.GetBytes("The quick brown fox jumps over the lazy dog");
        uint whole = System.IO.Hashing.Crc32.HashToUInt32(text);
        Assert.Equal(whole, CRC32Algorithm.Compute(text));
        Assert.Equal(whole, CRC32Algorithm.Append(CRC32Algorithm.Compute(text, 0, 20), text, 20, text.Length - 20));
        using var hash = new CRC32Algorithm();
        Assert.Equal("2639f4cb", Convert.ToHexStringLower(hash.ComputeHash("123456789"u8.ToArray())));

        byte[] ended = [.. text, 0, 0, 0, 0];
        Assert.Equal(whole, CRC32Algorithm.ComputeAndWriteToEnd(ended));
        Assert.True(CRC32Algorithm.IsValidWithCrcAtEnd(ended));
        ended[3]++;
        Assert.False(CRC32Algorithm.IsValidWithCrcAtEnd(ended));
        Assert.Throws<ArgumentOutOfRangeException>(() => CRC32Algorithm.Append(0, text, 1, text.Length));
    }
}
