using Engine.Application;
using Engine.Scene;
using QUON.Resource;
using varn;

namespace BrennAsset;

/// <summary>One package of assets: started once, brought to newer versions, and loaded from.</summary>
public sealed class ResourcePackage
{
    private const long ShortestTimeSlice = 10;

    private bool isInitialize;
    private string initializeError = "";
    private EOperationStatus initializeStatus;
    private EPlayMode playMode;
    private IBundleServices? bundleServices;
    private IManifestServices? playModeServices;
    private VarnSystemImpl? assetSystemImpl;

    internal ResourcePackage(string packageName) => PackageName = packageName;

    public string PackageName { get; }

    public EOperationStatus InitializeStatus => initializeStatus;

    /// <summary>Starts the package. Null when it is started already: then a host package only takes the new addresses.</summary>
    public AsyncOperationBase? InitializeAsync(InitializeParameters parameters)
    {
        if (isInitialize && initializeStatus == EOperationStatus.Failed)
            Reset();
        if (isInitialize)
        {
            if (playModeServices is HostPlayModeImpl host && parameters is HostPlayModeParameters addresses)
                host.SetAddresses(addresses.DefaultHostServer, addresses.DefaultHostServers, addresses.FallbackHostServer);
            return null;
        }

        CheckInitializeParameters(parameters);
        parameters.LoadingMaxTimeSlice = Math.Max(parameters.LoadingMaxTimeSlice, ShortestTimeSlice);
        parameters.DownloadFailedTryAgain = Math.Max(parameters.DownloadFailedTryAgain, 1);
        AsyncOperationBase operation = Begin(parameters);
        operation.Completed += finished => (initializeStatus, initializeError) = (finished.Status, finished.Error);
        return operation;
    }

    /// <summary>Brings the package to another version.</summary>
    public AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout = 60) => Demand(playModeServices).UpdatePackageManifestAsync(packageVersion, timeout);

    /// <summary>Deletes downloaded files that the present version does not need.</summary>
    public ClearUnusedCacheFilesOperation ClearUnusedCacheFilesAsync()
    {
        var operation = new ClearUnusedCacheFilesOperation(this);
        OperationSystem.StartOperation(operation);
        return operation;
    }

    public PackageManifest? GetManifest() => playModeServices?.ActiveManifest;

    /// <summary>The handle of an asset, by its name and kind.</summary>
    public AssetInfo GetAssetInfo(string? location, ResourceType resType)
    {
        Type assetType = resType == ResourceType.AllShader ? typeof(object) : typeof(EngineObject);
        AssetInfo info = Demand(GetManifest()).ConvertLocationToAssetInfo(PathHelper.GetAddressKey(location, resType), assetType);
        info.resKey = location ?? "";
        return info;
    }

    public AssetRequest? LoadAssetAsync(string? location, ResourceType resType, Action<AssetRequest>? action) =>
        Demand(assetSystemImpl).LoadAssetAsync(GetAssetInfo(location, resType), action);

    public AssetRequest? LoadAssetSync(string? location, ResourceType resType, Action<AssetRequest>? action) =>
        Demand(assetSystemImpl).LoadAssetSync(GetAssetInfo(location, resType), action);

    public SceneAssetRequest? LoadSceneAsync(string? location) => Demand(assetSystemImpl).LoadSceneAsync(GetAssetInfo(location, ResourceType.Scene));

    public SceneAssetRequest? LoadSceneSync(string? location) => Demand(assetSystemImpl).LoadSceneSync(GetAssetInfo(location, ResourceType.Scene));

    public RawFileRequest? LoadRawFileAsync(string? location, Action<AssetRequest>? action) =>
        Demand(assetSystemImpl).LoadRawFileAsync(GetAssetInfo(location, ResourceType.BinaryData), action);

    public RawFileRequest? LoadRawFileSync(string? location, Action<AssetRequest>? action) =>
        Demand(assetSystemImpl).LoadRawFileSync(GetAssetInfo(location, ResourceType.BinaryData), action);

    /// <summary>Loads a whole bundle by name.</summary>
    public AssetRequest? LoadAssetEx(string bundleName, Action<AssetRequest>? action, bool async)
    {
        VarnSystemImpl system = Demand(assetSystemImpl);
        BundleInfo? bundle = Demand(bundleServices).GetBundleInfoByBundleName(bundleName.ToLowerInvariant());
        return async ? system.LoadAssetAsyncEx(bundle, action) : system.LoadAssetSyncEx(bundle, action);
    }

    public List<BundleInfo> GetDownloadListByTags(IReadOnlyList<string>? tags) => Demand(playModeServices).GetDownloadListByTags(tags);

    public List<BundleInfo> GetDownloadListByFilterTags(IReadOnlyList<string>? filterTags, ref uint hasLoadedCnt, ref long hasLoadedSize, bool needFilter) =>
        Demand(playModeServices).GetDownloadListByFilterTags(filterTags, ref hasLoadedCnt, ref hasLoadedSize, needFilter);

    public List<BundleInfo> GetDownloadListByTagsAndFilterTags(IReadOnlyList<string>? tags, IReadOnlyList<string>? filterTags, bool needFilter) =>
        Demand(playModeServices).GetDownloadListByTagsAndFilterTags(tags, filterTags, needFilter);

    public bool IsIncludeBundleFile(string cacheGUID) => playMode == EPlayMode.EditorSimulateMode || Demand(GetManifest()).IsIncludeBundleFile(cacheGUID);

    /// <summary>Unloads everything that was loaded from the package, whoever holds it.</summary>
    public void ForceUnloadAllAssets() => assetSystemImpl?.ForceUnloadAllAssets();

    public void DestroyPackage()
    {
        if (!isInitialize)
            return;
        VarnSystemImpl? system = assetSystemImpl;
        Reset();
        system?.ForceUnloadAllAssets();
    }

    public void DebugCheckInitialize()
    {
        if (initializeStatus == EOperationStatus.Failed)
            throw new InvalidOperationException($"Package initialize failed ! {initializeError}");
        if (initializeStatus == EOperationStatus.None)
            throw new InvalidOperationException("Package initialize not completed !");
    }

    public VarnSystemImpl? GetAssetSystemImpl() => assetSystemImpl;

    internal void UpdatePackage() => assetSystemImpl?.Update();

    private AsyncOperationBase Begin(InitializeParameters parameters)
    {
        switch (parameters)
        {
            case HostPlayModeParameters host:
                var hostMode = new HostPlayModeImpl();
                Use(EPlayMode.HostPlayMode, hostMode, parameters);
                return hostMode.InitializeAsync(PackageName, host.LocationToLower, host.DefaultHostServer, host.FallbackHostServer, host.QueryServices!, host.DefaultHostServers);
            case OfflinePlayModeParameters offline:
                var offlineMode = new OfflinePlayModeImpl();
                Use(EPlayMode.OfflinePlayMode, offlineMode, parameters);
                return offlineMode.InitializeAsync(PackageName, offline.LocationToLower, offline.QueryServices);
            case WebGLPlayModeParameters web:
                var webMode = new WebGLPlayModeImpl();
                Use(EPlayMode.WebGLPlayMode, webMode, parameters);
                return webMode.InitializeAsync(PackageName, web.LocationToLower, web.QueryServices);
            case EditorSimulateModeParameters editor:
                var editorMode = new EditorSimulateModeImpl();
                Use(EPlayMode.EditorSimulateMode, editorMode, parameters);
                return editorMode.InitializeAsync(editor.LocationToLower, editor.SimulateManifestFilePath);
            default:
                throw new NotSupportedException($"{parameters.GetType().Name} names no play mode.");
        }
    }

    private void Use(EPlayMode playMode, PlayModeImpl services, InitializeParameters parameters)
    {
        (this.playMode, bundleServices, playModeServices) = (playMode, services, services);
        assetSystemImpl = new VarnSystemImpl();
        assetSystemImpl.Initialize(PackageName, playMode == EPlayMode.EditorSimulateMode, parameters.LoadingMaxTimeSlice, parameters.DecryptionServices, services);
        isInitialize = true;
    }

    private void CheckInitializeParameters(InitializeParameters? parameters)
    {
        if (isInitialize)
            throw new InvalidOperationException("ResourcePackage is initialized yet.");
        switch (parameters)
        {
            case null:
                throw new ArgumentException("ResourcePackage create parameters is null.");
            case EditorSimulateModeParameters when !App.IsEditor:
                throw new NotSupportedException("Editor simulate mode only support stage editor.");
            case EditorSimulateModeParameters { SimulateManifestFilePath: null or "" }:
                throw new ArgumentException("SimulateManifestFilePath is null or empty.");
            case HostPlayModeParameters { DefaultHostServers: null, DefaultHostServer: null or "" }:
                throw new ArgumentException("DefaultHostServer is null or empty.");
            case HostPlayModeParameters { FallbackHostServer: null or "" }:
                throw new ArgumentException("FallbackHostServer is null or empty.");
            case HostPlayModeParameters { QueryServices: null }:
                throw new ArgumentException("IQueryServices is null.");
        }
    }

    private void Reset()
    {
        isInitialize = false;
        initializeError = "";
        initializeStatus = EOperationStatus.None;
        bundleServices = null;
        playModeServices = null;
        assetSystemImpl = null;
    }

    /// <summary>A part that is there once the package has started.</summary>
    private T Demand<T>(T? part) where T : class
    {
        if (part != null)
            return part;
        DebugCheckInitialize();
        throw new InvalidOperationException($"The package {PackageName} has no manifest.");
    }
}
