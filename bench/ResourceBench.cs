using System.Diagnostics;
using BenchmarkDotNet.Attributes;
using BrennAsset;
using Builder;
using Engine.Assets;
using Engine.Hosting;
using QUON.Resource;
using varn;

namespace Bench;

/// <summary>A package of 50,000 assets in 20,000 bundles with 5,000 assets loaded, and the loading of 1,000 small assets from 200 bundles.</summary>
[MemoryDiagnoser]
public class ResourceBench
{
    private const int Assets = 50_000, Bundles = 20_000, Loaded = 5_000, OpenBundles = 500;

    private readonly string root = Directory.CreateTempSubdirectory("quon-bench-").FullName;
    private byte[] manifestFile = [];
    private HeadlessHost host = null!;
    private VarnSystemImpl idle = null!, busy = null!;
    private PackageManifest manifest = null!;
    private HostPlayModeImpl mode = null!;
    private AssetInfo[] small = [];
    private readonly List<double> longestFrames = [];

    [GlobalSetup]
    public void Fill()
    {
        host = new HeadlessHost();
        var described = new PackageManifest { FileVersion = "1.4.6", EnableAddressable = true, OutputNameStyle = 1, PackageName = "Main" };
        for (int i = 0; i < Bundles; i++)
        {
            described.BundleList.Add(new PackageBundle
            {
                BundleName = $"main_assets_brennassets_texture_{i}.bundle",
                FileHash = HashUtility.StringMD5($"{i}"),
                FileCRC = "01234567",
                FileSize = 1000,
                LoadMethod = EBundleLoadMethod.LoadFromFileOffset,
                Tags = ["Base"],
            });
        }

        for (int i = 0; i < Assets; i++)
            described.AssetList.Add(new PackageAsset
            {
                Address = $"Texture_folder{i % Bundles}/picture{i}",
                AssetPath = $"Assets/BrennAssets/Texture/folder{i % Bundles}/picture{i}.png",
                BundleID = i % Bundles,
                DependIDs = [i % 7],
            });
        manifestFile = ManifestFile.Bytes(described, "1");
        manifest = ReadManifest();
        mode = new HostPlayModeImpl();
        mode.InitializeAsync("Main", false, "http://x", "http://x", new NoBuiltInFiles());
        mode.ActiveManifest = manifest;
        FillIdle();
        FillBusy();
    }

    [GlobalCleanup]
    public void End()
    {
        if (longestFrames.Count > 0)
        {
            longestFrames.Sort();
            Console.WriteLine($"// Longest frame: median {longestFrames[longestFrames.Count / 2]:0.00} ms, {longestFrames[^1]:0.00} ms at worst");
        }

        host.Dispose();
        Directory.Delete(root, recursive: true);
    }

    [Benchmark]
    public PackageManifest ReadManifest()
    {
        var operation = new DeserializeManifestOperation(manifestFile);
        operation.Start();
        operation.Update();
        operation.Manifest!.InitAssetPathMapping(false);
        return operation.Manifest;
    }

    /// <summary>One update with 5,000 loaded assets, 500 open bundles and no pending requests.</summary>
    [Benchmark]
    public void IdleFrame() => idle.Update();

    [Benchmark]
    public void MillionLookups()
    {
        for (int i = 0; i < 1_000_000; i++)
            manifest.ConvertLocationToAssetInfo(PathHelper.GetAddressKey("Folder7/Picture7.png", ResourceType.Texture), typeof(object));
    }

    [Benchmark]
    public List<BundleInfo> DownloadList() => mode.GetDownloadListByTags(["Base"]);

    /// <summary>The time from the first request to the last callback, at an uncapped frame rate.</summary>
    [Benchmark]
    public int ThousandSmallAssets()
    {
        int left = small.Length, frames = 0;
        double longest = 0;
        long start = Stopwatch.GetTimestamp();
        var requests = new AssetRequest[small.Length];
        for (int i = 0; i < small.Length; i++)
            requests[i] = busy.LoadAssetAsync(small[i], _ => left--)!;
        while (left > 0)
        {
            host.Step();
            busy.Update();
            frames++;
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            start = Stopwatch.GetTimestamp();
        }

        foreach (AssetRequest request in requests)
            request.Release();
        busy.Update();
        longestFrames.Add(longest);
        return frames;
    }

    private void FillIdle()
    {
        idle = new VarnSystemImpl();
        idle.Initialize("Main", false, long.MaxValue, new DecryptionServices(), mode);
        for (int i = 0; i < OpenBundles; i++)
            idle.BundleRequests.Add($"{i}", new BundleRequest { name = $"{i}", refCount = 1 });
        for (int i = 0; i < Loaded; i++)
        {
            var request = new BundleAssetRequest { url = $"{i}", refCount = 1, assetSystemImpl = idle, loadState = LoadState.Loaded };
            idle.AssetRequests.Add(request.url, request);
            idle.PutIntoLoadingList(request);
        }

        idle.Update();
        if (idle.LoadedAssets.Count != Loaded)
            throw new InvalidOperationException("Not all assets reached the loaded list.");
    }

    private void FillBusy()
    {
        for (int i = 0; i < 200; i++)
        {
            string folder = Directory.CreateDirectory($"{root}/content/Main/Assets/BrennAssets/BinaryData/b{i}").FullName;
            for (int j = 0; j < 5; j++)
                File.WriteAllText($"{folder}/text{j}.txt", $"text {i} {j}");
        }

        File.WriteAllText($"{root}/content/Main/bundles.json", """[{ "path": "", "raw": false }]""");
        PackageManifest built = ContentBuilder.Build(
            new BuildSettings { Content = $"{root}/content", Work = $"{root}/work", Server = $"{root}/server" }).Main.Manifest;
        var services = new Local(ManifestFile.Bytes(built, "1"), $"{root}/server/android/Main/");
        busy = new VarnSystemImpl();
        busy.Initialize("Main", false, long.MaxValue, new DecryptionServices(), services);
        small = [.. services.Manifest.AssetList.Select(asset => AssetInfo.CreateAssetInfo(asset, typeof(TextAsset)))];
    }

    private sealed class NoBuiltInFiles : IQueryServices
    {
        public bool QueryStreamingAssets(string fileName, string packageName) => false;
    }

    /// <summary>Serves the builder's output as built-in bundles.</summary>
    private sealed class Local : IBundleServices
    {
        private readonly Dictionary<string, BundleInfo> infos;

        public Local(byte[] file, string folder)
        {
            var operation = new DeserializeManifestOperation(file);
            operation.Start();
            operation.Update();
            Manifest = operation.Manifest!;
            infos = Manifest.BundleList.ToDictionary(bundle => bundle.BundleName, bundle => new BundleInfo(bundle, BundleInfo.ELoadMode.LoadFromStreaming));
            Directory.CreateDirectory($"{Engine.Application.Folders.Streaming}/Main");
            foreach (PackageBundle bundle in Manifest.BundleList)
                File.Copy(folder + bundle.FileName, bundle.StreamingFilePath);
        }

        public PackageManifest Manifest { get; }

        public BundleInfo GetBundleInfo(AssetInfo assetInfo) => infos[Manifest.GetMainPackageBundle(assetInfo.AssetPath).BundleName];

        public BundleInfo[] GetAllDependBundleInfos(AssetInfo assetInfo) => [];

        public BundleInfo? GetBundleInfoByBundleName(string bundleName) => infos.GetValueOrDefault(bundleName);

        public string GetBundleName(int bundleID) => Manifest.GetBundleName(bundleID);

        public bool IsServicesValid() => true;
    }
}
