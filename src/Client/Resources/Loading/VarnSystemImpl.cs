using System.Diagnostics;
using BrennAsset;
using Engine.Application;
using Engine.Assets;

namespace varn;

/// <summary>
/// Loads what is in one package: shares requests, opens a limited number of bundles at a time, calls back, and unloads what nobody holds.
/// Callbacks may load, release and clear while it works: its lists are walked over copies, or by index.
/// </summary>
public sealed class VarnSystemImpl
{
    public const int NORMAL_BUNDLES_PREFARAME = 10;
    public const int MAX_BUNDLES_PREFRAME = 999;

    private const string TAG = "[Assets]";
    private const int UnloadPasses = 10;

    private readonly Stopwatch _watch = new();
    private readonly List<AssetRequest> stepping = [];
    private string _packageName = "";
    private bool _simulationOnEditor;
    private long _loadingMaxTimeSlice;
    private long _frameTime;

    static VarnSystemImpl() => App.Ended += static () =>
    {
        SetNormalLoadCount();
        loggable = false;
    };

    /// <summary>How many bundles may be opened at a time without holding up the frame.</summary>
    public static int curBundlePreframe { get; private set; } = NORMAL_BUNDLES_PREFARAME;

    /// <summary>Whether every load and unload is logged.</summary>
    public static bool loggable { get; set; }

    public IDecryptionServices? DecryptionServices { get; private set; }

    public IBundleServices BundleServices { get; private set; } = null!;

    public Dictionary<string, BundleRequest> BundleRequests { get; } = [];

    public List<BundleRequest> LoadingBundles { get; } = [];

    public List<BundleRequest> UnusedBundles { get; } = [];

    /// <summary>Unused, but needed by one that is still there.</summary>
    public List<BundleRequest> TempUnusedBundles { get; } = [];

    /// <summary>Whether a bundle lost its last holder since the last look.</summary>
    public bool UnusedBundleDirty { get; set; }

    /// <summary>Waiting to be opened.</summary>
    public List<BundleRequest> ToLoadBundles { get; } = [];

    public Dictionary<string, AssetRequest> AssetRequests { get; } = [];

    public List<AssetRequest> LoadingAssets { get; } = [];

    public List<AssetRequest> LoadedAssets { get; } = [];

    public List<AssetRequest> UnusedAssets { get; } = [];

    public List<SceneAssetRequest> SceneRequests { get; } = [];

    public List<SceneAssetRequest> LoadingScenes { get; } = [];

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

    public void Initialize(string packageName, bool simulationOnEditor, long loadingMaxTimeSlice, IDecryptionServices? decryptionServices, IBundleServices bundleServices)
    {
        (_packageName, _simulationOnEditor, _loadingMaxTimeSlice) = (packageName, simulationOnEditor, loadingMaxTimeSlice);
        (DecryptionServices, BundleServices) = (decryptionServices, bundleServices);
        _watch.Start();
    }

    /// <summary>Whether this frame's time for loading is used up.</summary>
    public bool IsBusy() => _watch.ElapsedMilliseconds - _frameTime >= _loadingMaxTimeSlice;

    /// <summary>The frame's step.</summary>
    public void Update()
    {
        _frameTime = _watch.ElapsedMilliseconds;
        if (LoadingAssets.Count > 0)
            UpdateLoadingAssets();
        UnloadUnusedAssets();
        if (LoadingScenes.Count > 0)
            UpdateLoadingScenes();
        UnloadUnusedScenes();
        StartWaitingBundles();
        if (LoadingBundles.Count > 0)
            UpdateLoadingBundles();
        TryUnloadUnusedBundles();
    }

    public AssetRequest? LoadAssetAsync(AssetInfo assetInfo, Action<AssetRequest>? action) => WithCallback(LoadAsset(assetInfo, isAsync: true), action, isAsync: true);

    public AssetRequest? LoadAssetSync(AssetInfo assetInfo, Action<AssetRequest>? action) => WithCallback(LoadAsset(assetInfo, isAsync: false), action, isAsync: false);

    /// <summary>Loads a whole bundle.</summary>
    public AssetRequest? LoadAssetAsyncEx(BundleInfo? bundleInfo, Action<AssetRequest>? action) => WithCallback(LoadAssetEx(bundleInfo, isAsync: true), action, isAsync: true);

    public AssetRequest? LoadAssetSyncEx(BundleInfo? bundleInfo, Action<AssetRequest>? action) => WithCallback(LoadAssetEx(bundleInfo, isAsync: false), action, isAsync: false);

    public RawFileRequest? LoadRawFileAsync(AssetInfo assetInfo, Action<AssetRequest>? action) => AsRawFile(LoadAssetAsync(assetInfo, action));

    public RawFileRequest? LoadRawFileSync(AssetInfo assetInfo, Action<AssetRequest>? action) => AsRawFile(LoadAssetSync(assetInfo, action));

    public SceneAssetRequest? LoadSceneAsync(AssetInfo assetInfo) => LoadSceneInternal(assetInfo, isAsync: true);

    public SceneAssetRequest? LoadSceneSync(AssetInfo assetInfo) => LoadSceneInternal(assetInfo, isAsync: false);

    /// <summary>The request for a bundle that an asset or a scene needs.</summary>
    public BundleRequest? LoadBundle(BundleInfo? bundleInfo, bool isAsync)
    {
        if (bundleInfo == null)
        {
            Engine.Application.Log.Error("bundle == null");
            return null;
        }

        string name = bundleInfo.Bundle.BundleName;
        // One that failed may have holders or parents for long: others need not wait for them to try again.
        if (BundleRequests.TryGetValue(name, out BundleRequest? request) && !request.isError)
        {
            request.Retain();
            if (!request.isDone && !isAsync)
                request.LoadImmediate();
            return request;
        }

        if (CreateBundleRequest(bundleInfo, isAsync) is not { } created)
            return null;
        created.name = name;
        created.mainBundle = bundleInfo;
        created.assetSystemImpl = this;
        // Now, while the manifest is active to which these numbers belong.
        bundleInfo.Bundle.GetParentBundleNames(this);
        BundleRequests[name] = created;
        if (curBundlePreframe >= 1 && created.IsAsync)
        {
            ToLoadBundles.Add(created);
        }
        else
        {
            LoadOrForget(created, () => BundleRequests.Remove(name));
            LoadingBundles.Add(created);
            if (loggable)
                Log($"LoadBundle: {name}");
        }

        created.Retain();
        return created;
    }

    /// <summary>Whether there is a request for the bundle.</summary>
    public bool CheckBundleDestroyed(string bundleName) => BundleRequests.ContainsKey(bundleName);

    /// <summary>Unloads everything, whoever holds it.</summary>
    public void ForceUnloadAllAssets()
    {
        AssetRequest[] all =
        [
            .. BundleRequests.Values, .. LoadingBundles, .. UnusedBundles, .. TempUnusedBundles, .. ToLoadBundles,
            .. AssetRequests.Values, .. LoadingAssets, .. LoadedAssets, .. UnusedAssets, .. SceneRequests, .. LoadingScenes,
        ];
        BundleRequests.Clear();
        LoadingBundles.Clear();
        UnusedBundles.Clear();
        TempUnusedBundles.Clear();
        ToLoadBundles.Clear();
        AssetRequests.Clear();
        LoadingAssets.Clear();
        LoadedAssets.Clear();
        UnusedAssets.Clear();
        SceneRequests.Clear();
        LoadingScenes.Clear();
        foreach (AssetRequest request in all)
        {
            request.IsInLoadingList = request.IsInLoadedList = false;
            request.Unload();
        }

        UnusedBundleDirty = false;
        Engine.Assets.LoadedAssets.UnloadUnused();
    }

    /// <summary>Steps a request again, so that it calls back whoever came after its completion.</summary>
    internal void PutIntoLoadingList(AssetRequest request)
    {
        if (request.IsInLoadingList)
            return;
        request.IsInLoadingList = true;
        LoadingAssets.Add(request);
    }

    /// <summary>Leaves bundles behind whose download was stopped: they would count among those being opened for ever, and whoever asks anew would wait for them.</summary>
    internal void ForgetDownloads()
    {
        for (int i = LoadingBundles.Count - 1; i >= 0; i--)
        {
            if (LoadingBundles[i].loadState != LoadState.Download)
                continue;
            BundleRequests.Remove(LoadingBundles[i].name!);
            LoadingBundles.RemoveAt(i);
        }
    }

    /// <summary>Takes a request out of all lists and unloads it, whoever holds it.</summary>
    internal void ForceUnload(AssetRequest request)
    {
        Forget(request);
        if (request.IsInLoadedList)
            LoadedAssets.Remove(request);
        if (request.IsInLoadingList)
            LoadingAssets.Remove(request);
        request.IsInLoadingList = request.IsInLoadedList = false;
        request.Unload();
    }

    /// <summary>The caller gets nothing else, and so could not give it back.</summary>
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
            action?.Invoke(request);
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
        if (TakeExisting(path, isAsync) is { } existing)
            return existing;
        if (BundleServices.GetBundleInfo(assetInfo) is not { } bundleInfo)
        {
            Engine.Application.Log.Error($"{path} Create Bundle Error !!");
            return null;
        }

        if (loggable)
            Log($"LoadAsset:{path}");
        AssetRequest request = bundleInfo.Bundle.IsRawFile ? CreateRawFileRequest(path, bundleInfo, isAsync) : CreateAssetRequest(bundleInfo, isAsync);
        return Begin(request, path, assetInfo, bundleInfo);
    }

    private AssetRequest? LoadAssetEx(BundleInfo? bundleInfo, bool isAsync)
    {
        if (bundleInfo == null)
        {
            Engine.Application.Log.Error(" Create Bundle Error !!");
            return null;
        }

        string name = bundleInfo.Bundle.BundleName;
        if (TakeExisting(name, isAsync) is { } existing)
            return existing;
        if (loggable)
            Log($"LoadBundle:{name}");
        return Begin(CreateAssetRequest(bundleInfo, isAsync), name, null, bundleInfo);
    }

    private SceneAssetRequest? LoadSceneInternal(AssetInfo assetInfo, bool isAsync)
    {
        if (assetInfo.IsInvalid)
        {
            Engine.Application.Log.Error(assetInfo.Error);
            return null;
        }

        SceneAssetRequest request = isAsync ? new SceneAssetAsyncRequest() : new SceneAssetRequest();
        request.url = assetInfo.AssetPath;
        request.assetInfo = assetInfo;
        request.mainBundle = BundleServices.GetBundleInfo(assetInfo);
        request.assetSystemImpl = this;
        if (loggable)
            Log($"LoadSceneSync:{request.url}");
        LoadOrForget(request, static () => { });
        request.Retain();
        LoadingScenes.Add(request);
        return request;
    }

    private AssetRequest? TakeExisting(string key, bool isAsync)
    {
        if (!AssetRequests.TryGetValue(key, out AssetRequest? request))
            return null;
        if (!isAsync && !request.isDone)
            request.LoadImmediate();
        PutIntoLoadingList(request);
        request.Retain();
        return request;
    }

    private AssetRequest Begin(AssetRequest request, string key, AssetInfo? assetInfo, BundleInfo bundleInfo)
    {
        request.url = key;
        request.assetInfo = assetInfo;
        request.mainBundle = bundleInfo;
        request.assetSystemImpl = this;
        AssetRequests.Add(key, request);
        PutIntoLoadingList(request);
        LoadOrForget(request, () =>
        {
            AssetRequests.Remove(key);
            LoadingAssets.Remove(request);
        });
        request.Retain();
        return request;
    }

    /// <summary>Begins a load. One that can't even begin must not stay in the lists: the next try would find it there.</summary>
    private static void LoadOrForget(AssetRequest request, Action forget)
    {
        try
        {
            request.Load();
        }
        catch
        {
            forget();
            request.Unload();
            throw;
        }
    }

    private static AssetRequest CreateAssetRequest(BundleInfo bundleInfo, bool isAsync) => bundleInfo.LoadMode switch
    {
        BundleInfo.ELoadMode.LoadFromEditor => new AssetRequest(),
        BundleInfo.ELoadMode.LoadFromRemote or BundleInfo.ELoadMode.LoadFromWebGL => new BundleAssetAsyncRequest(),
        _ => isAsync ? new BundleAssetAsyncRequest() : new BundleAssetRequest(),
    };

    private static AssetRequest CreateRawFileRequest(string path, BundleInfo bundleInfo, bool isAsync)
    {
        switch (bundleInfo.LoadMode)
        {
            case BundleInfo.ELoadMode.LoadFromWebGL when isAsync:
                return new RawFileWebGLRequest(isAsync);
            case BundleInfo.ELoadMode.LoadFromWebGL:
                const string notAllowed = "CreateFileRequest,RawFilePackRequest not allow in webgl mode";
                Engine.Application.Log.Warning(notAllowed);
                throw new NotSupportedException(notAllowed);
            case BundleInfo.ELoadMode.LoadFromEditor:
                return new RawFileEditorRequest(isAsync);
            case BundleInfo.ELoadMode.LoadFromRemote:
                Engine.Application.Log.Warning($"有些二进制数据同步使用，这种情况边玩边下可能有风险，{path}");
                break;
        }

        return new RawFilePackRequest(isAsync);
    }

    private static BundleRequest? CreateBundleRequest(BundleInfo bundleInfo, bool isAsync)
    {
        PackageBundle bundle = bundleInfo.Bundle;
        switch (bundleInfo.LoadMode)
        {
            case BundleInfo.ELoadMode.LoadFromStreaming:
            case BundleInfo.ELoadMode.LoadFromCache:
                BundleRequest request = isAsync ? new BundleAsyncRequest() : new BundleRequest();
                request.url = bundle.BundleName;
                request.FileLoadPath = bundleInfo.LoadMode == BundleInfo.ELoadMode.LoadFromCache ? bundle.CachedDataFilePath : bundle.StreamingFilePath;
                return request;
            case BundleInfo.ELoadMode.LoadFromRemote:
                Engine.Application.Log.Warning("====>>> Remote Get Bundle "
                    + (bundleInfo.RemoteMainURLs is { Length: > 0 } urls ? string.Join(",", urls) : bundleInfo.RemoteMainURL));
                return new BundleRemoteRequest { url = bundleInfo.RemoteMainURL, urls = bundleInfo.RemoteMainURLs, FileLoadPath = bundle.CachedDataFilePath };
            case BundleInfo.ELoadMode.LoadFromWebGL:
                return new WebBundleRequest { url = bundle.StreamingFilePath };
            default:
                return null;
        }
    }

    private static void LogFailure(AssetRequest request) => Engine.Application.Log.Error($"加载失败：{request.url}({request.error})");

    /// <summary>One step; an error in it ends the request instead of the whole frame's loading.</summary>
    private static bool Step(AssetRequest request)
    {
        // A callback of another one may have unloaded everything.
        if (request.loadState == LoadState.Unload)
            return false;
        try
        {
            return request.Update();
        }
        catch (Exception e)
        {
            Engine.Application.Log.Exception(e);
            request.Fail(e.Message);
            return false;
        }
    }

    private void UpdateLoadingAssets()
    {
        stepping.AddRange(LoadingAssets);
        foreach (AssetRequest request in stepping)
        {
            if (!request.IsInLoadingList || Step(request) || !request.IsInLoadingList)
                continue;
            request.IsInLoadingList = false;
            LoadingAssets.Remove(request);
            if (!request.IsInLoadedList)
            {
                request.IsInLoadedList = true;
                LoadedAssets.Add(request);
            }

            if (request.isError)
                LogFailure(request);
        }

        stepping.Clear();
    }

    private void UnloadUnusedAssets()
    {
        List<AssetRequest> loaded = LoadedAssets;
        for (int i = 0; i < loaded.Count; i++)
        {
            // One that a callback asked for again is looked at when it has called back.
            if (loaded[i].IsUnused() && !loaded[i].IsInLoadingList)
                UnusedAssets.Add(loaded[i]);
        }

        if (UnusedAssets.Count == 0)
            return;
        foreach (AssetRequest request in UnusedAssets)
            request.IsInLoadedList = false;
        loaded.RemoveAll(static request => !request.IsInLoadedList);
        foreach (AssetRequest request in UnusedAssets)
        {
            Forget(request);
            request.Unload();
            if (loggable)
                Log($"UnloadAsset:{request.url}");
        }

        UnusedAssets.Clear();
    }

    private void UpdateLoadingScenes()
    {
        stepping.AddRange(LoadingScenes);
        foreach (AssetRequest request in stepping)
        {
            var scene = (SceneAssetRequest)request;
            if (Step(scene) || !LoadingScenes.Remove(scene))
                continue;
            if (!scene.isError)
            {
                SceneRequests.Add(scene);
                continue;
            }

            LogFailure(scene);
            scene.Release();
            scene.Unload();
        }

        stepping.Clear();
    }

    private void UnloadUnusedScenes()
    {
        for (int i = SceneRequests.Count - 1; i >= 0; i--)
        {
            SceneAssetRequest scene = SceneRequests[i];
            if (!scene.IsUnused())
                continue;
            SceneRequests.RemoveAt(i);
            if (loggable)
                Log($"UnloadScene:{scene.url}");
            scene.Unload();
        }
    }

    /// <summary>Opens waiting bundles, the first ones first, until enough are on their way.</summary>
    private void StartWaitingBundles()
    {
        for (int i = 0; i < ToLoadBundles.Count && LoadingBundles.Count < curBundlePreframe;)
        {
            BundleRequest request = ToLoadBundles[i];
            if (request.loadState is not (LoadState.Init or LoadState.Loaded))
            {
                i++;
                continue;
            }

            ToLoadBundles.RemoveAt(i);
            if (loggable)
                Log($"Remove {request.name} from to load bundles by {(request.loadState == LoadState.Init ? "init" : "loaded")} state.");
            if (request.loadState != LoadState.Init)
                continue;
            LoadingBundles.Add(request);
            try
            {
                request.Load();
            }
            catch (Exception e)
            {
                Engine.Application.Log.Exception(e);
                request.Fail(e.Message);
            }
        }
    }

    private void UpdateLoadingBundles()
    {
        stepping.AddRange(LoadingBundles);
        foreach (AssetRequest request in stepping)
        {
            if (Step(request) || !LoadingBundles.Remove((BundleRequest)request))
                continue;
            // Nobody waited for it to the end: without the mark it would stay for good.
            if (request.IsUnused())
                UnusedBundleDirty = true;
        }

        stepping.Clear();
    }

    private void TryUnloadUnusedBundles()
    {
        if (!UnusedBundleDirty)
            return;
        UnusedBundleDirty = false;
        UnusedBundles.Clear();
        foreach (BundleRequest request in BundleRequests.Values)
        {
            if (request.isDone && request.IsUnused())
                UnusedBundles.Add(request);
        }

        for (int pass = 0; pass < UnloadPasses && UnusedBundles.Count > 0; pass++)
            UnloadUnusedBundlesInternal();
    }

    private void UnloadUnusedBundlesInternal()
    {
        bool unloaded = false;
        foreach (BundleRequest request in UnusedBundles)
        {
            if (request.HasParentBundle())
            {
                TempUnusedBundles.Add(request);
                continue;
            }

            unloaded = true;
            request.Unload();
            if (loggable)
                Log($"UnloadBundle:{request.name}");
            BundleRequests.Remove(request.name!);
        }

        UnusedBundles.Clear();
        if (unloaded)
            UnusedBundles.AddRange(TempUnusedBundles);
        TempUnusedBundles.Clear();
    }

    private void Forget(AssetRequest request)
    {
        if (AssetRequests.TryGetValue(request.url, out AssetRequest? present) && present == request)
            AssetRequests.Remove(request.url);
    }
}
