using System.IO.Compression;
using BrennAsset;
using Engine.Hosting;
using Services;
using varn;

namespace Client.Tests.Resources;

public sealed class ManifestUpdateTests : IDisposable
{
    private const string ZipPath = "android/Main/PackageManifest_Main_1.0.1.zip";

    private readonly LocalServices services = LocalServices.Start();
    private readonly GamePackages packages = new();
    private readonly List<string> events = [];

    public ManifestUpdateTests()
    {
        services.Files.Folder = packages.Server;
        packages.Address = services.Address + Services.Files.FileService.PathOf("").TrimEnd('/');
        packages.Add("Main/Assets/BrennAssets/BinaryData/notes.txt", "new").Build("1.0.1");
    }

    public void Dispose()
    {
        packages.Dispose();
        services.Dispose();
    }

    [Fact]
    public void A_new_version_is_fetched_once()
    {
        using (HeadlessHost host = Start())
        {
            Assert.Equal("1.0.0", Main.GetManifest()!.PackageVersion);
            Assert.Equal(("Succeed", "", "1.0.1"), Update(host, "1.0.1"));
            Assert.Equal(["LoadCacheManifestSuccess Main 1.0.1 "], events);
            Assert.Equal(["PackageManifest_Main_1.0.1.bytes"], ManifestFiles());
            // Updating to the active version succeeds in one frame.
            AsyncOperationBase again = Main.UpdatePackageManifestAsync("1.0.1");
            host.Step();
            Assert.Equal(EOperationStatus.Succeed, again.Status);
        }

        services.Files.Fault = static _ => new() { Status = 500 };
        packages.Version = "1.0.1";
        using (HeadlessHost host = Start())
        {
            // The cached manifest is active from the start, and stays so when an update fails.
            Assert.Equal("1.0.1", Main.GetManifest()!.PackageVersion);
            Assert.Equal("Failed", Update(host, "1.0.2").Status);
            Assert.Equal("1.0.1", Main.GetManifest()!.PackageVersion);
            Assert.StartsWith("DownloadManifestFailed Main 1.0.2 -", events[^1]);
        }
    }

    [Fact]
    public void A_slow_update_does_not_replace_the_version_of_a_later_one()
    {
        using HeadlessHost host = Start();
        services.Files.Traffic.Hold();
        AsyncOperationBase slow = Main.UpdatePackageManifestAsync("1.0.1"), latest;
        host.WaitUntil(() => services.Files.Traffic.Calls.Count > 0);
        latest = Main.UpdatePackageManifestAsync("1.0.0");
        host.WaitUntil(() => latest.IsDone);
        services.Files.Traffic.Release();
        host.WaitUntil(() => slow.IsDone);
        Assert.Equal((EOperationStatus.Succeed, EOperationStatus.Failed, "1.0.0"), (latest.Status, slow.Status, Main.GetManifest()!.PackageVersion));
    }

    [Fact]
    public void An_invalid_manifest_download_is_deleted_and_downloaded_again()
    {
        using HeadlessHost host = Start();
        foreach (byte[] wrong in
            new[] { "<html>Sign in</html>"u8.ToArray(), Zip(("../../evil", "")), Zip(("PackageManifest_Main_1.0.1.bytes", "no manifest")) })
        {
            services.Files.Files[ZipPath] = wrong;
            var (status, error, version) = Update(host, "1.0.1");
            Assert.Equal(("Failed", "1.0.0"), (status, version));
            Assert.Empty(ManifestFiles());
            Assert.False(File.Exists(packages.Persistent + "/evil"));
        }

        services.Files.Files.Clear();
        Assert.Equal("1.0.1", Update(host, "1.0.1").Version);
    }

    [Fact]
    public void A_server_that_answers_with_a_page_is_passed_over()
    {
        using HeadlessHost host = Start();
        services.Files.Files["moved/PackageManifest_Main_1.0.1.zip"] = "<html>Not found</html>"u8.ToArray();
        Main.InitializeAsync(new HostPlayModeParameters { DefaultHostServers = [packages.Address + "/moved", packages.Address + "/android/Main"] });
        Assert.Equal(("Succeed", "", "1.0.1"), Update(host, "1.0.1"));
    }

    [Theory]
    [InlineData("extra entry", "Succeed")]
    [InlineData("other package", "Failed")]
    [InlineData("too long", "Failed")]
    public void An_archive_delivers_only_its_own_packages_manifest(string trick, string status)
    {
        const string name = "PackageManifest_Main_1.0.1.bytes";
        string source = trick == "other package" ? "Corvo/PackageManifest_Corvo_1.0.0.bytes" : "Main/PackageManifest_Main_1.0.0.bytes";
        using var zip = new MemoryStream();
        using (var archive = new ZipArchive(zip, ZipArchiveMode.Create))
        {
            using (Stream entry = archive.CreateEntry(name, CompressionLevel.Fastest).Open())
            {
                entry.Write(File.ReadAllBytes($"{packages.Streaming}/{source}"));
                entry.Write(new byte[trick == "too long" ? 129 << 20 : 0]);
            }

            archive.CreateEntry("PackageManifest_Corvo_1.0.1.bytes");
        }

        services.Files.Files[ZipPath] = zip.ToArray();
        using HeadlessHost host = Start();
        Assert.Equal(status, Update(host, "1.0.1").Status);
        Assert.Equal(status == "Succeed" ? [name] : [], ManifestFiles());
    }

    [Theory]
    [InlineData("", "Package version is null or empty.")]
    [InlineData("../../1", "\"PackageManifest_Main_../../1.zip\" is not a valid manifest file name.")]
    public void An_empty_or_unsafe_version_is_refused(string version, string error)
    {
        using HeadlessHost host = Start();
        Assert.Equal(("Failed", error, "1.0.0"), Update(host, version));
    }

    [Fact]
    public void A_manifest_whose_archive_is_there_is_not_fetched()
    {
        using HeadlessHost host = Start();
        string folder = packages.Persistent + "/Sandbox/ManifestFiles/";
        Directory.CreateDirectory(folder);
        File.Copy($"{packages.Server}/{ZipPath}", folder + "PackageManifest_Main_1.0.1.zip");
        services.Files.Fault = static _ => new() { Status = 500 };
        Assert.Equal("1.0.1", Update(host, "1.0.1").Version);
    }

    [Fact]
    public void Initializing_a_package_again_only_changes_its_urls()
    {
        using HeadlessHost host = Start();
        Assert.Null(Main.InitializeAsync(new HostPlayModeParameters { DefaultHostServers = ["http://a", "http://b"], FallbackHostServer = "http://c" }));
        Assert.Equal(["http://a/", "http://b/"],
            Assert.Single(Main.GetDownloadListByTagsAndFilterTags(null, null, needFilter: false)).RemoteMainURLs!.Select(url => url[..9]));
    }

    private static ResourcePackage Main => ResourceCore.GetInstance().MainPackage;

    private static byte[] Zip(params (string Name, string Text)[] entries)
    {
        string path = Path.GetTempFileName();
        Content.WriteZip(path, entries);
        byte[] bytes = File.ReadAllBytes(path);
        File.Delete(path);
        return bytes;
    }

    private HeadlessHost Start()
    {
        HeadlessHost host = packages.Start();
        SDKBIBridge.SendBIEventAction = (name, parameters) =>
            events.Add(string.Join(' ', [name, parameters!["packageName"], parameters["packageVersion"], parameters.GetValueOrDefault("error")]));
        return host;
    }

    private string[] ManifestFiles()
    {
        string folder = packages.Persistent + "/Sandbox/ManifestFiles";
        return Directory.Exists(folder) ? [.. Directory.GetFiles(folder).Select(path => Path.GetFileName(path)).Order()] : [];
    }

    private static (string Status, string Error, string Version) Update(HeadlessHost host, string version)
    {
        AsyncOperationBase operation = Main.UpdatePackageManifestAsync(version);
        host.WaitUntil(() => operation.IsDone);
        return (operation.Status.ToString(), operation.Error, Main.GetManifest()!.PackageVersion);
    }
}
