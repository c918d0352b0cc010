using System.Diagnostics;
using BrennAsset;
using Engine.Application;

namespace varn;

/// <summary>
/// The loader of one package: shares requests, limits how many bundles open at once, invokes callbacks and unloads unreferenced requests.
/// Callbacks may load, release and unload during an update, so its lists are iterated over copies or by index.
/// </summary>
public sealed class VarnSystemImpl
{
    public const int NORMAL_BUNDLES_PREFARAME = 10;
    public const int MAX_BUNDLES_PREFRAME = 999;

    private const string TAG = "[Assets]";

    private readonly Stopwatch watch = new();
    private readonly AssetLoads assets = new();
    private readonly SceneLoads scenes = new();
    private readonly BundleLoads bundles;
    private long loadingMaxTimeSlice;
    private long frameTime;

    static VarnSystemImpl() => App.Ended += static () =>
    {
        SetNormalLoadCount();
        loggable = false;
    };

    public VarnSystemImpl() => bundles = new BundleLoads(this);

    /// <summary>The maximum number of bundles that are opened asynchronously at the same time.</summary>
    public static int curBundlePreframe { get; private set; } = NORMAL_BUNDLES_PREFARAME;

    /// <summary>How often a package has been force-unloaded. What was made before has lost its assets.</summary>
    public static int ForcedUnloads { get; private set; }

    /// <summary>Whether every load and unload is logged.</summary>
    public static bool loggable { get; set; }

    public IDecryptionServices? DecryptionServices { get; private set; }

    public IBundleServices BundleServices { get; private set; } = null!;

    /// <inheritdoc cref="BundleLoads.Requests"/>
    public Dictionary<string, BundleRequest> BundleRequests => bundles.Requests;

    /// <inheritdoc cref="BundleLoads.Loading"/>
    public List<BundleRequest> LoadingBundles => bundles.Loading;

    /// <inheritdoc cref="BundleLoads.Unused"/>
    public List<BundleRequest> UnusedBundles => bundles.Unused;

    /// <inheritdoc cref="BundleLoads.StillNeeded"/>
    public List<BundleRequest> TempUnusedBundles => bundles.StillNeeded;

    /// <inheritdoc cref="BundleLoads.IsDirty"/>
    public bool UnusedBundleDirty { get => bundles.IsDirty; set => bundles.IsDirty = value; }

    /// <inheritdoc cref="BundleLoads.Waiting"/>
    public List<BundleRequest> ToLoadBundles => bundles.Waiting;

    /// <inheritdoc cref="AssetLoads.Requests"/>
    public Dictionary<string, AssetRequest> AssetRequests => assets.Requests;

    /// <inheritdoc cref="AssetLoads.Loading"/>
    public List<AssetRequest> LoadingAssets => assets.Loading;

    /// <inheritdoc cref="AssetLoads.Loaded"/>
    public List<AssetRequest> LoadedAssets => assets.Loaded;

    /// <inheritdoc cref="AssetLoads.Unused"/>
    public List<AssetRequest> UnusedAssets => assets.Unused;

    /// <inheritdoc cref="SceneLoads.Loaded"/>
    public List<SceneAssetRequest> SceneRequests => scenes.Loaded;

    /// <inheritdoc cref="SceneLoads.Loading"/>
    public List<SceneAssetRequest> LoadingScenes => scenes.Loading;

    public static void SetMaxLoadCount() => curBundlePreframe = MAX_BUNDLES_PREFRAME;

    public static void SetNormalLoadCount() => curBundlePreframe = NORMAL_BUNDLES_PREFARAME;

    public static void Log(string message)
    {
        if (loggable)
            Engine.Application.Log.Info(TAG + message);
    }

    public static void LogFormat(string format, params object?[] args)
    {
        if (loggable)
            Log(string.Format(format, args));
    }

    public void Initialize(string packageName, bool simulationOnEditor, long loadingMaxTimeSlice, IDecryptionServices? decryptionServices,
        IBundleServices bundleServices)
    {
        this.loadingMaxTimeSlice = loadingMaxTimeSlice;
        (DecryptionServices, BundleServices) = (decryptionServices, bundleServices);
        watch.Start();
    }

    /// <summary>True once this frame's time slice for loading is used up.</summary>
    public bool IsBusy() => watch.ElapsedMilliseconds - frameTime >= loadingMaxTimeSlice;

    /// <summary>Advances all requests; called once per frame.</summary>
    public void Update()
    {
        frameTime = watch.ElapsedMilliseconds;
        assets.Update();
        scenes.Update();
        bundles.Update();
    }

    public AssetRequest? LoadAssetAsync(AssetInfo assetInfo, Action<AssetRequest>? action) =>
        WithCallback(LoadAsset(assetInfo, isAsync: true), action, isAsync: true);

    public AssetRequest? LoadAssetSync(AssetInfo assetInfo, Action<AssetRequest>? action) =>
        WithCallback(LoadAsset(assetInfo, isAsync: false), action, isAsync: false);

    /// <summary>Loads a whole bundle.</summary>
    public AssetRequest? LoadAssetAsyncEx(BundleInfo? bundleInfo, Action<AssetRequest>? action) =>
        WithCallback(LoadAssetEx(bundleInfo, isAsync: true), action, isAsync: true);

    public AssetRequest? LoadAssetSyncEx(BundleInfo? bundleInfo, Action<AssetRequest>? action) =>
        WithCallback(LoadAssetEx(bundleInfo, isAsync: false), action, isAsync: false);

    public RawFileRequest? LoadRawFileAsync(AssetInfo assetInfo, Action<AssetRequest>? action) => AsRawFile(LoadAssetAsync(assetInfo, action));

    public RawFileRequest? LoadRawFileSync(AssetInfo assetInfo, Action<AssetRequest>? action) => AsRawFile(LoadAssetSync(assetInfo, action));

    public SceneAssetRequest? LoadSceneAsync(AssetInfo assetInfo) => LoadSceneInternal(assetInfo, isAsync: true);

    public SceneAssetRequest? LoadSceneSync(AssetInfo assetInfo) => LoadSceneInternal(assetInfo, isAsync: false);

    /// <summary>Retains and returns the request for a bundle that an asset or a scene needs.</summary>
    public BundleRequest? LoadBundle(BundleInfo? bundleInfo, bool isAsync)
    {
        if (bundleInfo != null)
            return bundles.Load(bundleInfo, isAsync);
        Engine.Application.Log.Error("bundle == null");
        return null;
    }

    /// <summary>True if the bundle still has a request, that is, if it is not destroyed, despite the name.</summary>
    public bool CheckBundleDestroyed(string bundleName) => BundleRequests.ContainsKey(bundleName);

    /// <summary>Unloads all requests, regardless of their reference counts.</summary>
    public void ForceUnloadAllAssets()
    {
        ForcedUnloads++;
        AssetRequest[] all = [.. bundles.RemoveAll(), .. assets.RemoveAll(), .. scenes.RemoveAll()];
        foreach (AssetRequest request in all)
            request.Unload();
        UnusedBundleDirty = false;
        Engine.Assets.LoadedAssets.UnloadUnused();
    }

    /// <inheritdoc cref="AssetLoads.AddToLoading"/>
    internal void PutIntoLoadingList(AssetRequest request) => assets.AddToLoading(request);

    /// <summary>Removes and unloads a request, regardless of its reference count.</summary>
    internal void ForceUnload(AssetRequest request)
    {
        assets.Remove(request);
        request.Unload();
    }

    /// <summary>Casts the request. One of another kind is released here, because the caller gets null and can't release it.</summary>
    private static RawFileRequest? AsRawFile(AssetRequest? request)
    {
        if (request is RawFileRequest file)
            return file;
        request?.Release();
        return null;
    }

    private static AssetRequest? WithCallback(AssetRequest? request, Action<AssetRequest>? action, bool isAsync)
    {
        if (!isAsync && request is { isDone: true })
            Callbacks.Run(action, request);
        else
            request?.AddCompleteCallBack(action);
        return request;
    }

    private AssetRequest? LoadAsset(AssetInfo assetInfo, bool isAsync)
    {
        if (assetInfo.IsInvalid)
        {
            Engine.Application.Log.Error(assetInfo.Error);
            return null;
        }

        string path = assetInfo.AssetPath;
        if (assets.RetainExisting(path, isAsync) is { } existing)
            return existing;
        if (BundleServices.GetBundleInfo(assetInfo) is not { } bundleInfo)
        {
            Engine.Application.Log.Error($"{path} Create Bundle Error !!");
            return null;
        }

        if (loggable)
            Log($"LoadAsset:{path}");
        AssetRequest request = bundleInfo.Bundle.IsRawFile
            ? RequestFactory.ForRawFile(path, bundleInfo, isAsync)
            : RequestFactory.ForAsset(bundleInfo, isAsync);
        return assets.Begin(Configure(request, path, assetInfo, bundleInfo));
    }

    private AssetRequest? LoadAssetEx(BundleInfo? bundleInfo, bool isAsync)
    {
        if (bundleInfo == null)
        {
            Engine.Application.Log.Error(" Create Bundle Error !!");
            return null;
        }

        string name = bundleInfo.Bundle.BundleName;
        if (assets.RetainExisting(name, isAsync) is { } existing)
            return existing;
        if (loggable)
            Log($"LoadBundle:{name}");
        return assets.Begin(Configure(RequestFactory.ForAsset(bundleInfo, isAsync), name, null, bundleInfo));
    }

    private SceneAssetRequest? LoadSceneInternal(AssetInfo assetInfo, bool isAsync)
    {
        if (assetInfo.IsInvalid)
        {
            Engine.Application.Log.Error(assetInfo.Error);
            return null;
        }

        SceneAssetRequest request = isAsync ? new SceneAssetAsyncRequest() : new SceneAssetRequest();
        Configure(request, assetInfo.AssetPath, assetInfo, BundleServices.GetBundleInfo(assetInfo));
        if (loggable)
            Log($"LoadSceneSync:{request.url}");
        return scenes.Begin(request);
    }

    private AssetRequest Configure(AssetRequest request, string url, AssetInfo? assetInfo, BundleInfo bundleInfo)
    {
        request.url = url;
        request.assetInfo = assetInfo;
        request.mainBundle = bundleInfo;
        request.assetSystemImpl = this;
        return request;
    }
}
