using BrennAsset;
using Engine.Hosting;
using QUON.Common;
using QUON.Resource;
using Services;
using Services.Files;
using varn;

namespace Client.Tests.Resources;

/// <summary>
/// Loads, rents and downloads in random order, from a server that fails now and then, with callbacks that throw, load and release. Once the server works
/// again, every load must have been answered once, and after the last release nothing may stay loaded.
/// </summary>
public sealed class RandomCallTests : IDisposable
{
    private const string Cards = "Main/Assets/BrennAssets/ScriptObject/", Tag = "Hero";
    private const int CardCount = 8, Frames = 60, MaxDepth = 3;

    private readonly LocalServices services = LocalServices.Start();
    private readonly GamePackages packages = new();
    private readonly List<Load> loads = [];
    private Random random = new();
    private int depth, rented, delivered;
    private bool isQuiet;

    public RandomCallTests()
    {
        services.Files.Folder = packages.Server;
        packages.Address = services.Address + FileService.PathOf("").TrimEnd('/');
        for (int i = 0; i < CardCount; i++)
            packages.Add($"{Cards}{i}/card.data", Card.Source(i, next: i > 4 ? $"@Assets/BrennAssets/ScriptObject/{i - 4}/card.data" : null));
        packages.Add("Main/bundles.json", $$"""
            [{ "path": "Assets/BrennAssets/ScriptObject/1", "tags": ["{{Tag}}"] }, { "path": "Assets/BrennAssets/ScriptObject/2", "tags": ["{{Tag}}"] }]
            """).Build();
    }

    public void Dispose()
    {
        packages.Dispose();
        services.Dispose();
    }

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Every_load_is_answered_once_and_nothing_stays_loaded(int seed)
    {
        random = new Random(seed);
        using HeadlessHost host = packages.Start();
        BrennAssetConfig.BrennAssetCfgInstance.LazyTagList = [Tag];
        for (int frame = 0; frame < Frames; frame++)
        {
            if (random.Next(6) == 0)
                services.Files.Fault = random.Next(5) switch
                {
                    0 => static _ => new() { Status = 500 },
                    1 => static _ => new() { Damaged = true },
                    2 => static _ => new() { CutAfter = 10 },
                    _ => null,
                };
            for (int i = random.Next(3); i > 0; i--)
                Act();
            host.Step(0.2f);
        }

        services.Files.Fault = null;
        isQuiet = true;
        // Resumes what ClearDownload has stopped.
        ResourceCore core = ResourceCore.GetInstance();
        core.StartMiniUpdate();
        bool isDownloading = false;
        core.SetUpdateUIAction((_, _, _, _, loads) => isDownloading = loads);
        host.WaitUntil(() => loads.TrueForAll(load => load.Answers > 0) && delivered >= rented);
        host.WaitUntil(() => core.DownloaderMgr == null && !core.IsRetryPending);
        Assert.Equal((0, false, CardCount - 2), (core.GetMiniLoadList().Count, isDownloading, CacheSystem.GetCachedFilesCount("Main") - CachedTags));
        host.Step(frames: 5);
        Assert.All(loads, load => Assert.Equal((1, load.Number), (load.Answers, load.Value)));
        Assert.Equal(rented, delivered);

        loads.ForEach(load => load.Release());
        AssetResPoolManager.Instance.UnLoad();
        host.Step(0.5f, frames: 20);
        VarnSystemImpl system = ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!;
        Assert.Empty(system.AssetRequests);
        Assert.Empty(system.BundleRequests);
    }

    private static int CachedTags => ResourceCore.GetInstance().MainPackage.GetManifest()!.BundleList.Count(static bundle =>
        bundle.HasTag(Tag) && CacheSystem.IsCached("Main", bundle.FileHash));

    private void Act()
    {
        int number = random.Next(CardCount);
        switch (random.Next(12))
        {
            case < 5:
                loads.Add(new Load(this, number, isAsync: random.Next(3) > 0));
                break;
            case < 7:
                Rent($"{number}/card");
                break;
            case 7:
                LazyTagDownloader.Create(Tag)!.SetUpdateAIAction(CallBack);
                break;
            case 8 when LazyTagDownloadManager.CheckInstance():
                LazyTagDownloadManager.GetInstance().Stop(notify: random.Next(2) == 0);
                break;
            case 9:
                ResourceCore.GetInstance().ClearDownload();
                break;
            case 10 when ResourceCore.GetInstance().GetMiniLoadList() is [_, ..] missing:
                ResourceCore.GetInstance().DownBundle(missing[random.Next(missing.Count)], (_, _) => CallBack());
                break;
            default:
                ResourceCore.GetInstance().StartMiniUpdate();
                ResourceCore.GetInstance().SetUpdateUIAction((_, _, _, _, _) => CallBack());
                break;
        }
    }

    private void CallBack()
    {
        if (isQuiet)
            return;
        if (depth < MaxDepth && random.Next(3) == 0)
        {
            depth++;
            Act();
            depth--;
        }

        if (random.Next(4) == 0)
            throw new InvalidOperationException("on purpose");
    }

    /// <summary>Gives the asset back as soon as it arrives, so that its entry may leave the pool within the callback.</summary>
    private void Rent(string name)
    {
        AssetResPoolManager pools = AssetResPoolManager.Instance;
        pools.RegisterPool(ResourceType.ScriptObject, unLoad: true);
        AssetResData.AssetCallBack callBack = null!;
        callBack = (key, _) =>
        {
            delivered++;
            pools.RecycleAsset(ResourceType.ScriptObject, key, callBack);
            if (random.Next(2) == 0)
                pools.UnLoad();
            CallBack();
        };
        rented++;
        pools.RentAsset(ResourceType.ScriptObject, name, callBack, aSync: random.Next(3) > 0);
    }

    private sealed class Load
    {
        private readonly AssetRequest? request;
        private bool isReleased;

        public Load(RandomCallTests test, int number, bool isAsync)
        {
            Number = number;
            Action<AssetRequest> callBack = loaded =>
            {
                Answers++;
                Value = loaded.GetAsset<Card>()?.Value;
                test.CallBack();
            };
            string name = $"{number}/card";
            request = isAsync
                ? AssetsManager.LoadAssetAsync(name, ResourceType.ScriptObject, callBack)
                : AssetsManager.LoadAssetSync(name, ResourceType.ScriptObject, callBack);
        }

        public int Number { get; }

        public int Answers { get; private set; }

        public int? Value { get; private set; }

        public void Release()
        {
            if (!isReleased)
                request!.Release();
            isReleased = true;
        }
    }
}
