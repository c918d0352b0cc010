using Engine.Application;
using Engine.Hosting;
using ICSharpCode.SharpZipLib.Zip;
using QUON.Common;

namespace Client.Tests.Foundation;

public sealed class FileTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly string root;

    public FileTests() => root = Directory.CreateDirectory(Folders.Persistent + "/files").FullName.Replace('\\', '/');

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_file_is_replaced_in_one_step()
    {
        string path = root + @"/new\deep/a.txt";
        Assert.True(FileUtility.SafelyWriteFile(path, "一"));
        Assert.True(FileUtility.SafelyWriteFile(path, "二"));
        Assert.Equal([$"{root}/new/deep/a.txt"], FileUtility.GetAllFiles(root + @"\new"));
        Assert.Equal("二"u8, File.ReadAllBytes(root + "/new/deep/a.txt"));
        Assert.Equal(3, FileUtility.GetFileSize(path));

        // A folder takes the name of the temporary file, so the write fails.
        Directory.CreateDirectory(root + "/new/deep/a.txt.temp");
        Assert.False(FileUtility.SafelyWriteFile(path, "三"));
        Assert.StartsWith("Failed to write file ", Assert.Single(host.Entries).Text);
        Assert.Equal("二", File.ReadAllText(root + "/new/deep/a.txt"));

        // Only Windows refuses to replace an open file. A folder in its place has the same effect everywhere.
        Directory.CreateDirectory(root + "/held");
        Log.Written += _ => Directory.Delete(root + "/held");
        Assert.True(FileUtility.SafelyWriteFile(root + "/held", [1]));
    }

    [Fact]
    public void Only_folders_of_the_client_are_deleted_on_drive_C()
    {
        Make("a.txt", "tree/b.txt", "tree/in/c.txt");
        File.SetAttributes(root + "/tree/b.txt", FileAttributes.ReadOnly);
        FileUtility.DeleteDirectory(root + "/tree");
        Assert.Equal([$"{root}/a.txt"], FileUtility.GetAllFiles(root));

        FileUtility.DeleteDirectory(@"C:\Temp");
        FileUtility.DeleteDirectory("c:/temp");
        Assert.Equal([@"It's dangerous to delete C:\Temp", "It's dangerous to delete c:/temp"], host.Entries.Select(entry => entry.Text));
    }

    [Fact]
    public void Deleting_a_folder_does_not_follow_symbolic_links()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Needs symbolic links.");
        Make("kept/a.txt", "tree/in/c.txt");
        Directory.CreateSymbolicLink(root + "/tree/in/link", root + "/kept");
        FileUtility.DeleteDirectory(root + "/tree");
        Assert.Equal([$"{root}/kept/a.txt"], FileUtility.GetAllFiles(root));

        Directory.CreateSymbolicLink(root + "/kept/self", root);
        FileUtils.ClearDirectory(root + "/kept");
        Assert.Empty(Directory.GetFileSystemEntries(root + "/kept"));
        FileUtils.ClearDirectory(root + "/fresh");
        Assert.True(Directory.Exists(root + "/fresh"));
    }

    [Fact]
    public void A_folder_is_copied_even_into_itself()
    {
        Make("a.txt", "a.meta", "in/b.txt", "in/out/old.txt", "x.git/c.txt", "skipped.meta/d.txt");
        FileUtils.CopyDirectory(root, root + "/in/out", [".meta"]);
        Assert.Equal(["a.txt", "in/b.txt", "in/out/old.txt", "old.txt"],
            FileUtility.GetAllFiles(root + "/in/out").Select(path => path[(root.Length + "/in/out/".Length)..]).Order(StringComparer.Ordinal));
    }

    [Fact]
    public void Crc32_is_computed_for_files_below_the_size_limit()
    {
        File.WriteAllText(root + "/a", "123456789");
        File.WriteAllText(root + "/empty", "");
        Assert.Equal(("CBF43926", 0xCBF43926), (FileToCRC32.GetFileCRC32Str(root + "/a"), FileToCRC32.GetFileCRC32Int(root + "/a")));
        Assert.Equal((0x77073096u, 0x2D02EF8Du), (FileToCRC32.Crc32Table[1], FileToCRC32.Crc32Table[255]));
        Assert.Equal(("0", 0u), (FileToCRC32.GetFileCRC32Str(root + "/empty"), FileToCRC32.GetFileCRC32Int(root + "/empty")));
        Assert.Equal(("-", "-"), (FileToCRC32.GetFileCRC32Str(root + "/none"), FileToCRC32.GetFileCRC32Str("")));
        using (FileStream large = File.Create(root + "/large"))
            large.SetLength(52_428_800);
        Assert.Equal("-", FileToCRC32.GetFileCRC32Str(root + "/large"));
    }

    [Fact]
    public void Files_are_zipped_with_a_password()
    {
        Make("a.txt", "in/中.txt");
        string archive = root + "/out/logs.zip";
        FileUtils.ZipFile([root + "/a.txt", root + "/in/中.txt"], archive, "secret");
        using (var zip = new ZipFile(archive) { Password = "secret" })
        {
            Assert.Equal(["a.txt", "中.txt"], zip.Cast<ZipEntry>().Select(entry => entry.Name));
            Assert.All(zip.Cast<ZipEntry>(), entry => Assert.True(entry.IsCrypted));
            Assert.Equal("in/中.txt", new StreamReader(zip.GetInputStream(1)).ReadToEnd());
        }

        Assert.Throws<FileNotFoundException>(() => FileUtils.ZipFile([root + "/a.txt", root + "/none"], archive));
        Assert.False(File.Exists(archive));
        Assert.Single(host.Entries);
    }

    [Theory]
    [InlineData("a/B/C.tar.gz", "C", "C.tar.gz", "a/B/")]
    [InlineData("a/", "", "", "a/")]
    [InlineData("a", "a", "a", "a/")]
    [InlineData("", "", "", "")]
    public void Paths_are_split_into_folder_name_and_suffix(string path, string name, string withSuffix, string folder)
    {
        Assert.Equal((name, withSuffix, folder), (FileUtility.GetFileName(path), FileUtility.GetFileNameWithSuffix(path), FileUtility.GetDir(path)));
        Assert.Equal((name.ToLowerInvariant(), withSuffix.ToLowerInvariant()),
            (FileUtility.GetLowerFileName(path), FileUtility.GetLowerFileNameWithSuffix(path)));
    }

    [Fact]
    public void Redundant_slashes_are_removed()
    {
        Assert.Equal(@"a/b\c", FileUtility.RemoveRedundantSlash(@"a////b\\\c"));
    }

    [Fact]
    public void CheckAndCreateFolder_returns_whether_the_folder_existed()
    {
        Assert.False(FileUtils.CheckAndCreateFolder(root + "/new"));
        Assert.True(FileUtils.CheckAndCreateFolder(root + "/new"));
    }

    [Fact]
    public void The_size_of_a_missing_file_is_zero_and_logged()
    {
        Assert.Equal((0, 0), (FileUtility.GetFileSize(""), FileUtility.GetFileSize("none")));
        Assert.Equal(["fileName is null", "none does not exist"], host.Entries.Select(entry => entry.Text));
    }

    private void Make(params string[] names)
    {
        foreach (string name in names)
        {
            Directory.CreateDirectory(Path.GetDirectoryName($"{root}/{name}")!);
            File.WriteAllText($"{root}/{name}", name);
        }
    }
}
