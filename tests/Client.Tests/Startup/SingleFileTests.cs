using System.IO.Compression;
using System.Text;
using BrennAsset;
using Engine.Hosting;
using Engine.Tests.Web;
using QUON.Common;
using QUON.HotUpdate;

namespace Client.Tests.Startup;

/// <summary>Single-file downloads, and the legacy configuration update that is built on them.</summary>
public sealed class SingleFileTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly Dictionary<string, byte[]> files = [];
    private readonly SmallServer server;

    public SingleFileTests() => server = new SmallServer(request => files.TryGetValue(request.Split(' ')[1], out byte[]? file)
        ? SmallServer.Reply("200 OK", file) : SmallServer.Reply("404 Not Found"));

    public void Dispose()
    {
        host.Dispose();
        server.Dispose();
    }

    [Theory]
    [InlineData("/there", 0)]
    [InlineData("/missing", -30005)]
    public void A_file_download_reports_success_or_its_error_code(string path, int code)
    {
        files["/there"] = "text"u8.ToArray();
        string target = BrennAssetDefine.GetConfPersistentPath() + "/file";
        int? reported = null;
        var operation = new DownloadFileOperation(server.Address + path, target, "part", result => reported = result, resume: false);
        operation.AutoStart();
        host.WaitUntil(() => operation.IsDone);
        Assert.Equal((code, code == 0), (reported, operation.Status == QUON.Common.EOperationStatus.Succeed));
        Assert.Equal(code == 0, File.Exists(target));
        Assert.Single(server.Requests);
        if (code != 0)
            Assert.Equal($"down {server.Address}/missing failed ==> errorcode : -30005", operation.Error);
    }

    [Theory]
    [InlineData("sheet.dat", "1.2", true)]
    [InlineData("../sheet.dat", "1.2", false)]
    [InlineData("sheet.dat", "../1.2", false)]
    public void An_archive_of_configuration_files_is_unpacked_beside_older_ones(string entry, string version, bool works)
    {
        string folder = BrennAssetDefine.GetConfPersistentPath(), prefix = "/cdn/android/Corvo/";
        byte[] archive = Zip(entry);
        string hashes = folder + "/made";
        BinaryFileUtils.SerializeDictionary(hashes, new() { ["config.zip"] = HashUtility.BytesMD5(archive) });
        files[$"{prefix}confighash_{version}.bytes"] = File.ReadAllBytes(hashes);
        files[$"{prefix}config_{version}.zip"] = archive;
        File.WriteAllText(folder + "/sheet_1.2.dat", "old");
        GameVersion.SetUpdateVersion(new UpdateVersion { confVersion = version, confDownloadUrl = server.Address + "/cdn" },
            GameVersion.EUpdateVersionFrom.REMOTE);

        var calls = new List<string>();
        UpdateCfgOperation.OnUpdateCfgStart += () => calls.Add("start");
        UpdateCfgOperation.OnUpdateCfgSucceed += () => calls.Add("succeed");
        UpdateCfgOperation.OnUpdateCfgFailed += () => calls.Add("fail");
        var operation = new UpdateCfgOperation();
        operation.AutoStart();
        host.WaitUntil(() => operation.IsDone);
        Assert.Equal(["start", works ? "succeed" : "fail"], calls);
        Assert.Equal(works, operation.Error.Length == 0);
        Assert.Equal(works ? "new" : "old", File.ReadAllText(folder + "/sheet_1.2.dat"));
        Assert.False(File.Exists(folder + "/../sheet.dat"));
        Assert.Empty(Directory.GetFiles(folder, "*.zip"));
    }

    [Fact]
    public void A_truncated_hash_list_fails_the_update()
    {
        files["/cdn/android/Corvo/confighash_1.2.bytes"] = [0x4b, 0x45, 0x56, 0, 1, 0, 0, 0, 9];
        GameVersion.SetUpdateVersion(new UpdateVersion { confVersion = "1.2", confDownloadUrl = server.Address + "/cdn" },
            GameVersion.EUpdateVersionFrom.REMOTE);
        var operation = new UpdateCfgOperation();
        operation.AutoStart();
        host.WaitUntil(() => operation.IsDone);
        Assert.Equal((QUON.Common.EOperationStatus.Failed, false), (operation.Status, operation.Error.Length == 0));
    }

    private static byte[] Zip(string entry)
    {
        using var bytes = new MemoryStream();
        using (var archive = new ZipArchive(bytes, ZipArchiveMode.Create))
        {
            archive.CreateEntry("folder/");
            using Stream file = archive.CreateEntry(entry).Open();
            file.Write(Encoding.UTF8.GetBytes("new"));
        }

        return bytes.ToArray();
    }
}
