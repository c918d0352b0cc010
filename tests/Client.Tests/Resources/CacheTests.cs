using BrennAsset;
using Engine.Application;
using Engine.Hosting;
using QUON.Resource;
using varn;

namespace Client.Tests.Resources;

public sealed class CacheTests : IDisposable
{
    private readonly GamePackages packages = new();

    public void Dispose() => packages.Dispose();

    [Fact]
    public void Cached_files_are_indexed_at_startup_and_unused_ones_can_be_deleted()
    {
        packages.Add("Main/Assets/BrennAssets/BinaryData/intro.mp4", "film").Build();
        string hash = HashUtility.StringMD5("film"), folder = $"{packages.Persistent}/Sandbox/CacheFiles/Main/";
        Write($"{folder}RawFiles/{hash[..2]}/{hash}.mp4", "film");
        Write($"{folder}BundleFiles/ab/abcd", "old");
        using HeadlessHost host = packages.Start();
        ResourcePackage main = ResourceCore.GetInstance().MainPackage;
        Assert.True(CacheSystem.IsCached("Main", hash));
        Assert.Equal((2, "film"), (CacheSystem.GetCachedFilesCount("Main"), AssetsManager.LoadRawFileSync("intro")!.GetRawFileText()));

        ClearUnusedCacheFilesOperation clearing = main.ClearUnusedCacheFilesAsync();
        host.WaitUntil(() => clearing.IsDone);
        Assert.Equal((EOperationStatus.Succeed, false, 1),
            (clearing.Status, File.Exists(folder + "BundleFiles/ab/abcd"), CacheSystem.GetCachedFilesCount("Main")));
        CacheSystem.DiscardFile("Main", hash);
        Assert.False(File.Exists($"{folder}RawFiles/{hash[..2]}/{hash}.mp4"));
        Assert.Throws<InvalidOperationException>(() =>
        {
            CacheSystem.RecordFile("Main", "a", new("", "", 0));
            CacheSystem.RecordFile("Main", "a", new("", "", 0));
        });
    }

    [Theory]
    [InlineData("cut")]
    [InlineData("damaged")]
    [InlineData("gone")]
    public void A_damaged_cached_bundle_falls_back_to_the_built_in_one(string state)
    {
        PackageBundle bundle = packages.Add("Main/Assets/BrennAssets/ScriptObject/hero.data", Card.Source(1))
            .Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""")
            .Build().Main.Manifest.BundleList[0];
        string path = $"{packages.Persistent}/Sandbox/CacheFiles/Main/BundleFiles/{bundle.FileHash[..2]}/{bundle.FileHash}";
        Write(path, new string('x', state == "cut" ? 3 : (int)bundle.FileSize));
        using HeadlessHost host = packages.Start();
        if (state == "gone")
            File.Delete(path);
        AssetRequest request = AssetsManager.LoadAssetAsync("hero", ResourceType.ScriptObject)!;
        host.WaitUntil(() => request.isDone);
        Assert.Equal(1, request.GetAsset<Card>()!.Value);
    }

    [Fact]
    public void A_raw_file_is_found_among_equal_bytes_under_another_extension()
    {
        packages.Add("Main/Assets/BrennAssets/BinaryData/events.json", "same").Add("Main/Assets/BrennAssets/BinaryData/rules.txt", "same").Build();
        string hash = HashUtility.StringMD5("same");
        Write($"{packages.Persistent}/Sandbox/CacheFiles/Main/RawFiles/{hash[..2]}/{hash}.txt", "same");
        using HeadlessHost host = packages.Start();
        Assert.Equal(("same", "same"), (AssetsManager.LoadRawFileSync("events")!.GetRawFileText(), AssetsManager.LoadRawFileSync("rules")!.GetRawFileText()));
    }

    [Fact]
    public void Cached_manifests_are_deleted_only_when_the_application_version_changes()
    {
        packages.Build();
        string manifest = $"{packages.Persistent}/Sandbox/ManifestFiles/old.bytes", footPrint = $"{packages.Persistent}/Sandbox/ApplicationFootPrint.bytes";
        foreach (string formerVersion in new[] { "0.9", "1.0.0" })
        {
            Write(manifest, "");
            Write(footPrint, formerVersion);
            using HeadlessHost host = packages.Start();
            Assert.Equal((App.Version == formerVersion, App.Version), (File.Exists(manifest), File.ReadAllText(footPrint)));
        }
    }

    [Fact]
    public void Verification_checks_the_size_and_at_the_high_level_the_crc()
    {
        using var host = new HeadlessHost();
        string path = $"{Folders.Temporary}/a";
        Assert.Equal(EVerifyResult.DataFileNotExisted, CacheSystem.VerifyingInternal(path, 9, "", EVerifyLevel.High));
        File.WriteAllText(path, "123456789");
        Assert.Equal(EVerifyResult.FileNotComplete, CacheSystem.VerifyingInternal(path, 10, "", EVerifyLevel.Low));
        Assert.Equal(EVerifyResult.FileOverflow, CacheSystem.VerifyingInternal(path, 8, "", EVerifyLevel.Low));
        Assert.Equal(EVerifyResult.Succeed, CacheSystem.VerifyingInternal(path, 9, "", EVerifyLevel.Middle));
        Assert.Equal(EVerifyResult.FileCrcError, CacheSystem.VerifyingInternal(path, 9, "", EVerifyLevel.High));
        Assert.Equal(EVerifyResult.Succeed, CacheSystem.VerifyingInternal(path, 9, "2639f4cb", EVerifyLevel.High));
    }

    private static void Write(string path, string text)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
