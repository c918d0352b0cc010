using System.Text;
using QUON.GameUtil;
using QUON.GameUtil.MD5API;

namespace Client.Tests.Foundation.GameUtil;

public sealed class FileTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("quon-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Texts_are_written_read_and_counted()
    {
        string path = folder + "/new/deep/a.txt";
        Assert.Equal(0, FileHelper.SaveFile(path, "a long text\nb"));
        Assert.Equal(0, FileHelper.SaveFile(path, "é\n"));
        Assert.Equal(0, FileHelper.AppendFile(path, "b\n"));
        Assert.Equal("é\nb\n"u8, File.ReadAllBytes(path));
        Assert.Equal((0, "é\nb\n"), (FileHelper.LoadFile(path, out string text), text));
        Assert.Equal((0, 2), (FileHelper.GetLineCount(path, out int lines), lines));
        Assert.Equal((0, 5), (FileHelper.GetFileSize(path, out int size), size));
        Assert.Equal(0, FileHelper.CreateFile(path));
        Assert.Equal(5, new FileInfo(path).Length);
        Assert.Equal(0, FileHelper.ClearFile(path));
        Assert.Empty(File.ReadAllBytes(path));
    }

    [Fact]
    public void Failures_return_error_codes()
    {
        string missing = folder + "/missing";
        Assert.Equal((-22901, ""), (FileHelper.LoadFile(missing, out string text), text));
        Assert.Equal((-22901, null), (FileHelper.LoadByteFile(missing, out byte[]? bytes), bytes));
        Assert.Equal(-22902, FileHelper.GetFileSize(null, out _));
        Assert.Equal(-22902, FileHelper.GetLineCount(missing, out _));
        Assert.Equal(-22902, FileHelper.SaveByteFile(folder, []));
        Assert.Equal(-22912, FileHelper.SaveFile("bare.txt", ""));
        Assert.Equal(-22912, FileHelper.MoveFile("", missing));
        Assert.Equal(-22901, FileHelper.CopyFile(missing, folder + "/a"));
        Assert.Equal(0, FileHelper.DeleteFile(missing + "/a"));

        using (FileStream huge = File.Create(folder + "/huge"))
            huge.SetLength(3L << 30);
        Assert.Equal((-22902, 0), (FileHelper.GetFileSize(folder + "/huge", out int size), size));
    }

    [Fact]
    public void Moving_and_copying_never_lose_the_source()
    {
        string a = folder + "/a", b = folder + "/b";
        File.WriteAllText(a, "a");
        File.WriteAllText(b, "b");
        Assert.Throws<IOException>(() => FileHelper.CopyFile(a, b, overwrite: false));
        Assert.Equal(0, FileHelper.MoveFile(a, a));
        Assert.Equal("a", File.ReadAllText(a));
        Assert.Equal(0, FileHelper.MoveFile(a, b));
        Assert.Equal("a", File.ReadAllText(b));
        Assert.False(File.Exists(a));
    }

    [Fact]
    public void A_folder_can_be_copied_into_itself()
    {
        Directory.CreateDirectory(folder + "/source/empty");
        File.WriteAllText(folder + "/source/a.txt", "a");
        string destination = folder + "/source/copies/first";
        Assert.Equal(0, DirFileHelper.CopyFolder(folder + "/source", destination));
        Assert.Equal(["a.txt", "copies", "empty"], Directory.GetFileSystemEntries(destination).Select(Path.GetFileName).Order());
        Assert.Equal("a", File.ReadAllText(destination + "/a.txt"));
        Assert.Equal(-22918, DirFileHelper.CopyFolder(folder + "/missing", destination));
        Assert.Equal(-22913, DirFileHelper.CopyFolder(folder + "/source", folder + "/source/a.txt"));
    }

    [Fact]
    public void Folders_are_created_searched_and_deleted()
    {
        Assert.Equal(0, DirFileHelper.IsEmptyDirectory(folder));
        Assert.Equal(0, DirFileHelper.CreateDirIfNotExist(folder + "/below/below"));
        Assert.Equal(-22920, DirFileHelper.IsEmptyDirectory(folder));
        File.WriteAllText(folder + "/below/a.txt", "");
        Assert.Equal(-22915, DirFileHelper.Contains(folder, "*.txt"));
        Assert.Equal(0, DirFileHelper.Contains(folder, "*.txt", isSearchChild: true));
        Assert.Equal(0, DirFileHelper.DeleteDir(folder + "/below"));
        Assert.Equal(-22918, DirFileHelper.DeleteDir(folder + "/below"));
        Assert.Equal(-22912, DirFileHelper.GetFileNames("", out _));
    }

    [Fact]
    public void Md5_covers_bytes_files_and_folders_in_path_order()
    {
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", MD5Helper.FormatMD5(MD5Helper.CreateMD5("abc"u8.ToArray())));
        Assert.Equal((-22901, ""), (MD5Helper.BuildFileMd5(folder + "/missing", out string digest), digest));
        Assert.Equal((-22918, ""), (MD5Helper.BuildDirectoryMd5(folder + "/missing", out digest), digest));
        Assert.Equal((0, "d41d8cd98f00b204e9800998ecf8427e"), (MD5Helper.BuildDirectoryMd5(folder, out digest), digest));

        Directory.CreateDirectory(folder + "/b");
        File.WriteAllText(folder + "/b/2", "x");
        File.WriteAllText(folder + "/c", "");
        File.WriteAllText(folder + "/a", "abc");
        string[] ordered = ["900150983cd24fb0d6963f7d28e17f72", "9dd4e461268c8034f5c8564e155c67a6", "d41d8cd98f00b204e9800998ecf8427e"];
        Assert.Equal(0, MD5Helper.BuildDirectoryMd5(folder, out digest));
        Assert.Equal(MD5Helper.FormatMD5(MD5Helper.CreateMD5(Encoding.ASCII.GetBytes(string.Concat(ordered)))), digest);

        if (OperatingSystem.IsWindows())
            return; // Symbolic links need a privilege there.
        File.CreateSymbolicLink(folder + "/broken", folder + "/nowhere");
        Assert.Equal((0, digest), (MD5Helper.BuildDirectoryMd5(folder, out string withoutIt), withoutIt));
    }

    [Fact]
    public void Encodings_are_guessed()
    {
        Assert.Same(Encoding.UTF8, Guess());
        Assert.Same(Encoding.UTF8, Guess([.. "aé你😀"u8]));
        Assert.Same(Encoding.Default, Guess(0xC3, 0x28));
        Assert.Same(Encoding.Default, Guess(0x80));
        Assert.Same(Encoding.Unicode, Guess(0xFF, 0xFE, 0x42, 0));
        Assert.Same(Encoding.BigEndianUnicode, Guess(0xFE, 0xFF, 0, 0x42));
        Assert.Equal("非预期的byte格式", Assert.ThrowsAny<Exception>(() => Guess(0xE2, 0x82)).Message);

        Encoding Guess(params byte[] content)
        {
            File.WriteAllBytes(folder + "/text", content);
            return FileEncoding.GetType(folder + "/text");
        }
    }

    [Fact]
    public void Paths_are_normalized_and_split()
    {
        Assert.Equal("a/b/c", FilePathHelper.PathNormalize(@"a\b\c"));
        Assert.Equal(
            ("a/b", "c.txt", "c", ".txt", "a/b/c.md"),
            (FilePathHelper.GetDirectoryName("a/b/c.txt"), FilePathHelper.GetFileName("a/b/c.txt"), FilePathHelper.GetFileNameWithoutExtension("a/b/c.txt"),
                FilePathHelper.GetFileExtension("a/b/c.txt"), FilePathHelper.ReplaceFileExtension("a/b/c.txt", "md")));
    }

    [Fact]
    public void Saving_no_text_is_an_error_code_like_saving_no_bytes()
    {
        string path = folder + "/none.txt";
        int code = FileHelper.SaveByteFile(path, null);
        Assert.NotEqual(0, code);
        Assert.Equal(code, FileHelper.SaveFile(path, null));
    }
}
