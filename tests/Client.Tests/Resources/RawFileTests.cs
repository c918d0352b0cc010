using BrennAsset;
using Engine.Hosting;
using QUON.Resource;
using varn;

namespace Client.Tests.Resources;

public sealed class RawFileTests : IDisposable
{
    private const string Files = "Main/Assets/BrennAssets/BinaryData/";

    private readonly GamePackages packages = new();

    public void Dispose() => packages.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_raw_file_is_copied_into_the_cache_and_found_there_next_time(bool zipped)
    {
        using HeadlessHost host = Begin(zipped);
        RawFileRequest request = AssetsManager.LoadRawFileSync("map")!;
        Assert.Equal(("{}", true, false), (request.GetRawFileText(), request.isDone, request.isError));
        PackageBundle bundle = request.mainBundle.Bundle;
        string folder = $"{packages.Persistent}/Sandbox/CacheFiles/Main/RawFiles/{bundle.FileHash[..2]}/";
        Assert.Equal(folder + bundle.FileHash + (zipped ? ".unzip" : ".json"), request.GetRawFilePath());
        Assert.True(CacheSystem.IsCached("Main", bundle.FileHash));
        Assert.Equal("{}"u8, request.GetCheckedRawFileData());
        request.Release();
        host.Step();

        packages.PluginCalls.Clear();
        request = AssetsManager.LoadRawFileAsync("map")!;
        Assert.False(request.isDone);
        host.WaitUntil(() => request.isDone);
        Assert.Equal("{}", request.GetRawFileText());
        Assert.DoesNotContain(packages.PluginCalls, call => call.StartsWith("copy", StringComparison.Ordinal));
        Assert.Equal(request.FilePath, HotfixManager.GetBinaryFilePath("map.v2.json"));
        Assert.Null(HotfixManager.GetBinaryFilePath("nowhere.json"));
    }

    [Fact]
    public void A_truncated_copy_fails_the_load_and_is_not_cached()
    {
        using HeadlessHost host = Begin();
        string place = "";
        packages.Copy = (_, target) => File.WriteAllText(place = target, "{");
        RawFileRequest request = AssetsManager.LoadRawFileSync("map")!;
        Assert.Equal((true, true, null), (request.isDone, request.isError, request.GetRawFileData()));
        // A partial copy inside the cache would be indexed at the next start if the client were killed here.
        Assert.DoesNotContain(PersistentHelper.CacheFolderName, place);
        Assert.False(CacheSystem.IsCached("Main", request.mainBundle.Bundle.FileHash));
        request.Release();
        host.Step();

        packages.Copy = null;
        Assert.Equal("{}", AssetsManager.LoadRawFileSync("map")!.GetRawFileText());
    }

    [Fact]
    public void A_changed_file_fails_the_checked_read_and_is_fetched_again()
    {
        using HeadlessHost host = Begin();
        RawFileRequest request = AssetsManager.LoadRawFileSync("map")!;
        File.WriteAllText(request.FilePath, "[]");
        Assert.Throws<InvalidDataException>(() => request.GetCheckedRawFileData());
        request.Release();
        host.Step();
        Assert.Equal("{}"u8, AssetsManager.LoadRawFileSync("map")!.GetCheckedRawFileData());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_cached_file_that_was_deleted_or_truncated_fails_once_and_is_fetched_again(bool isDeleted)
    {
        using HeadlessHost host = Begin();
        RawFileRequest request = AssetsManager.LoadRawFileSync("map")!;
        if (isDeleted)
            File.Delete(request.FilePath);
        else
            File.WriteAllText(request.FilePath, "");
        request.Release();
        host.Step();
        request = AssetsManager.LoadRawFileSync("map")!;
        Assert.True(request.isError);
        request.Release();
        host.Step();
        Assert.Equal("{}", AssetsManager.LoadRawFileSync("map")!.GetRawFileText());
    }

    [Fact]
    public void A_truncated_unpacked_file_is_unpacked_again_and_a_truncated_archive_is_not_cached()
    {
        string archive;
        using (HeadlessHost host = Begin(zipped: true))
        {
            RawFileRequest request = AssetsManager.LoadRawFileSync("map")!;
            archive = request.mainBundle.Bundle.CachedDataFilePath;
            File.WriteAllText(request.FilePath, "");
            request.Release();
            host.Step();
            Assert.Equal("{}", AssetsManager.LoadRawFileSync("map")!.GetRawFileText());
        }

        File.WriteAllText(archive, "PK");
        using (packages.Start())
        {
            RawFileRequest request = AssetsManager.LoadRawFileSync("map")!;
            Assert.Equal((BundleInfo.ELoadMode.LoadFromStreaming, "{}"), (request.mainBundle.LoadMode, request.GetRawFileText()));
        }
    }

    [Fact]
    public void An_archive_can_not_write_outside_its_folder()
    {
        using HeadlessHost host = Begin(zipped: true);
        PackageBundle bundle = ResourceCore.GetInstance().MainPackage.GetManifest()!.BundleList[0];
        Content.WriteZip(bundle.StreamingFilePath, ("harmless", "a"), ("../../../evil", "b"));
        bundle.FileSize = new FileInfo(bundle.StreamingFilePath).Length;
        RawFileRequest request = AssetsManager.LoadRawFileSync("map")!;
        Assert.Contains("../../../evil", request.error);
        Assert.DoesNotContain(Directory.EnumerateFiles(packages.Persistent, "*", SearchOption.AllDirectories),
            path => path.EndsWith("evil") || path.EndsWith("harmless"));
    }

    [Fact]
    public void A_damaged_archive_leaves_no_partial_file()
    {
        string content = string.Join(' ', Enumerable.Range(0, 100_000));
        packages.Add(Files + "map.txt", content);
        packages.Add("Main/bundles.json", """[{ "path": "", "builtIn": true, "zip": true }]""").Build();
        using HeadlessHost host = packages.Start();
        PackageBundle bundle = ResourceCore.GetInstance().MainPackage.GetManifest()!.BundleList[0];
        byte[] good = File.ReadAllBytes(bundle.StreamingFilePath), broken = [.. good];
        broken.AsSpan(good.Length / 2, 1000).Fill(0xFF);
        File.WriteAllBytes(bundle.StreamingFilePath, broken);
        RawFileRequest request = AssetsManager.LoadRawFileSync("map")!;
        Assert.True(request.isError);
        Assert.Empty(Directory.EnumerateFiles($"{packages.Persistent}/Sandbox/CacheFiles", "*", SearchOption.AllDirectories));
        request.Release();
        host.Step();
        File.WriteAllBytes(bundle.StreamingFilePath, good);
        Assert.Equal(content, AssetsManager.LoadRawFileSync("map")!.GetRawFileText());
    }

    [Fact]
    public void Loading_a_bundled_asset_as_a_raw_file_returns_null()
    {
        packages.Add(Files + "map.json", "{}").Add("Main/bundles.json", """[{ "path": "", "builtIn": true, "raw": false }]""").Build();
        using HeadlessHost host = packages.Start();
        Assert.Null(AssetsManager.LoadRawFileSync("map"));
        host.Step();
        Assert.Empty(ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.AssetRequests);
    }

    [Fact]
    public void Built_in_videos_are_not_copied_into_the_cache()
    {
        packages.Add("Main/Assets/BrennAssets/Video/intro.mp4", "film");
        using HeadlessHost host = Begin();
        var request = (RawFileRequest)AssetsManager.LoadAssetSync("intro", ResourceType.Video)!;
        Assert.Equal((RawFileRequest.ESubResType.Video, request.mainBundle.Bundle.StreamingFilePath), (request.SubResType, request.FilePath));
    }

    private HeadlessHost Begin(bool zipped = false)
    {
        packages.Add(Files + "map.json", "{}");
        packages.Add("Main/bundles.json", $$"""[{ "path": "", "builtIn": true, "zip": {{(zipped ? "true" : "false")}} }]""");
        packages.Build();
        return packages.Start();
    }
}
