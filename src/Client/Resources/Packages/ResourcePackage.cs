using Engine.Application;
using Engine.Scene;
using QUON.Resource;
using varn;

namespace BrennAsset;

/// <summary>One package of assets: started once, brought to newer versions, and loaded from.</summary>
public sealed class ResourcePackage
{
    private const long ShortestTimeSlice = 10;

    private bool _isInitialize;
    private string _initializeError = "";
    private EOperationStatus _initializeStatus;
    private EPlayMode _playMode;
    private IBundleServices? _bundleServices;
    private IManifestServices? _playModeServices;
    private VarnSystemImpl? _assetSystemImpl;

    internal ResourcePackage(string packageName) => PackageName = packageName;

    public string PackageName { get; }

    public EOperationStatus InitializeStatus => _initializeStatus;

    /// <summary>Starts the package. Null when it is started already: then a host package only takes the new addresses.</summary>
    public AsyncOperationBase? InitializeAsync(InitializeParameters parameters)
    {
        if (_isInitialize && _initializeStatus == EOperationStatus.Failed)
            Reset();
        if (_isInitialize)
        {
            if (_playModeServices is HostPlayModeImpl host && parameters is HostPlayModeParameters addresses)
                host.SetAddresses(addresses.DefaultHostServer, addresses.DefaultHostServers, addresses.FallbackHostServer);
            return null;
        }

        CheckInitializeParameters(parameters);
        parameters.LoadingMaxTimeSlice = Math.Max(parameters.LoadingMaxTimeSlice, ShortestTimeSlice);
        parameters.DownloadFailedTryAgain = Math.Max(parameters.DownloadFailedTryAgain, 1);
        AsyncOperationBase operation = Begin(parameters);
        operation.Completed += finished => (_initializeStatus, _initializeError) = (finished.Status, finished.Error);
        return operation;
    }

    /// <summary>Brings the package to another version.</summary>
    public AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout = 60) => Demand(_playModeServices).UpdatePackageManifestAsync(packageVersion, timeout);

    /// <summary>Deletes downloaded files that the present version does not need.</summary>
    public ClearUnusedCacheFilesOperation ClearUnusedCacheFilesAsync()
    {
        var operation = new ClearUnusedCacheFilesOperation(this);
        OperationSystem.StartOperation(operation);
        return operation;
    }

    public PackageManifest? GetManifest() => _playModeServices?.ActiveManifest;

    /// <summary>The handle of an asset, by its name and kind.</summary>
    public AssetInfo GetAssetInfo(string? location, ResourceType resType)
    {
        Type assetType = resType == ResourceType.AllShader ? typeof(object) : typeof(EngineObject);
        AssetInfo info = Demand(GetManifest()).ConvertLocationToAssetInfo(PathHelper.GetAddressKey(location, resType), assetType);
        info.resKey = location ?? "";
        return info;
    }

    public AssetRequest? LoadAssetAsync(string? location, ResourceType resType, Action<AssetRequest>? action) =>
        Demand(_assetSystemImpl).LoadAssetAsync(GetAssetInfo(location, resType), action);

    public AssetRequest? LoadAssetSync(string? location, ResourceType resType, Action<AssetRequest>? action) =>
        Demand(_assetSystemImpl).LoadAssetSync(GetAssetInfo(location, resType), action);

    public SceneAssetRequest? LoadSceneAsync(string? location) => Demand(_assetSystemImpl).LoadSceneAsync(GetAssetInfo(location, ResourceType.Scene));

    public SceneAssetRequest? LoadSceneSync(string? location) => Demand(_assetSystemImpl).LoadSceneSync(GetAssetInfo(location, ResourceType.Scene));

    public RawFileRequest? LoadRawFileAsync(string? location, Action<AssetRequest>? action) =>
        Demand(_assetSystemImpl).LoadRawFileAsync(GetAssetInfo(location, ResourceType.BinaryData), action);

    public RawFileRequest? LoadRawFileSync(string? location, Action<AssetRequest>? action) =>
        Demand(_assetSystemImpl).LoadRawFileSync(GetAssetInfo(location, ResourceType.BinaryData), action);

    /// <summary>Loads a whole bundle by name.</summary>
    public AssetRequest? LoadAssetEx(string bundleName, Action<AssetRequest>? action, bool async)
    {
        VarnSystemImpl system = Demand(_assetSystemImpl);
        BundleInfo? bundle = Demand(_bundleServices).GetBundleInfoByBundleName(bundleName.ToLowerInvariant());
        return async ? system.LoadAssetAsyncEx(bundle, action) : system.LoadAssetSyncEx(bundle, action);
    }

    public List<BundleInfo> GetDownloadListByTags(IReadOnlyList<string>? tags) => Demand(_playModeServices).GetDownloadListByTags(tags);

    public List<BundleInfo> GetDownloadListByFilterTags(IReadOnlyList<string>? filterTags, ref uint hasLoadedCnt, ref long hasLoadedSize, bool needFilter) =>
        Demand(_playModeServices).GetDownloadListByFilterTags(filterTags, ref hasLoadedCnt, ref hasLoadedSize, needFilter);

    public List<BundleInfo> GetDownloadListByTagsAndFilterTags(IReadOnlyList<string>? tags, IReadOnlyList<string>? filterTags, bool needFilter) =>
        Demand(_playModeServices).GetDownloadListByTagsAndFilterTags(tags, filterTags, needFilter);

    public bool IsIncludeBundleFile(string cacheGUID) => _playMode == EPlayMode.EditorSimulateMode || Demand(GetManifest()).IsIncludeBundleFile(cacheGUID);

    /// <summary>Unloads everything that was loaded from the package, whoever holds it.</summary>
    public void ForceUnloadAllAssets() => _assetSystemImpl?.ForceUnloadAllAssets();

    public void DestroyPackage()
    {
        if (!_isInitialize)
            return;
        VarnSystemImpl? system = _assetSystemImpl;
        Reset();
        system?.ForceUnloadAllAssets();
    }

    public void DebugCheckInitialize()
    {
        if (_initializeStatus == EOperationStatus.Failed)
            throw new InvalidOperationException($"Package initialize failed ! {_initializeError}");
        if (_initializeStatus == EOperationStatus.None)
            throw new InvalidOperationException("Package initialize not completed !");
    }

    public VarnSystemImpl? GetAssetSystemImpl() => _assetSystemImpl;

    internal void UpdatePackage() => _assetSystemImpl?.Update();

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
        (_playMode, _bundleServices, _playModeServices) = (playMode, services, services);
        _assetSystemImpl = new VarnSystemImpl();
        _assetSystemImpl.Initialize(PackageName, playMode == EPlayMode.EditorSimulateMode, parameters.LoadingMaxTimeSlice, parameters.DecryptionServices, services);
        _isInitialize = true;
    }

    private void CheckInitializeParameters(InitializeParameters? parameters)
    {
        if (_isInitialize)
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
        _isInitialize = false;
        _initializeError = "";
        _initializeStatus = EOperationStatus.None;
        _bundleServices = null;
        _playModeServices = null;
        _assetSystemImpl = null;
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
