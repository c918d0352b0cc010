using Engine.Application;
using Engine.Scene;
using QUON.Resource;
using varn;

namespace BrennAsset;

/// <summary>
/// A versioned set of assets. Use it on the main thread, where all callbacks are invoked too. A load that fails still completes, with
/// <see cref="AssetRequest.error"/> set; a download is retried until it succeeds. Loads throw <see cref="InvalidOperationException"/>
/// until the package is initialized.
/// </summary>
public sealed class ResourcePackage
{
    private const long MinTimeSlice = 10;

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

    /// <summary>Starts the initialization. Returns null if it was started before and hasn't failed; a host package then only takes the new URLs.</summary>
    public AsyncOperationBase? InitializeAsync(InitializeParameters parameters)
    {
        if (isInitialize && initializeStatus == EOperationStatus.Failed)
            Reset();
        if (isInitialize)
        {
            if (playModeServices is HostPlayModeImpl host && parameters is HostPlayModeParameters servers)
                host.SetServers(servers.DefaultHostServer, servers.DefaultHostServers, servers.FallbackHostServer);
            return null;
        }

        CheckInitializeParameters(parameters);
        parameters.LoadingMaxTimeSlice = Math.Max(parameters.LoadingMaxTimeSlice, MinTimeSlice);
        parameters.DownloadFailedTryAgain = Math.Max(parameters.DownloadFailedTryAgain, 1);
        AsyncOperationBase operation = Begin(parameters);
        operation.Completed += finished => (initializeStatus, initializeError) = (finished.Status, finished.Error);
        return operation;
    }

    /// <summary>Activates the manifest of another version, downloading it if needed. Downloads no bundles.</summary>
    public AsyncOperationBase UpdatePackageManifestAsync(string packageVersion, int timeout = 60) =>
        Require(playModeServices).UpdatePackageManifestAsync(packageVersion, timeout);

    /// <summary>Deletes the cached files that the active manifest doesn't list.</summary>
    public ClearUnusedCacheFilesOperation ClearUnusedCacheFilesAsync()
    {
        var operation = new ClearUnusedCacheFilesOperation(this);
        OperationSystem.StartOperation(operation);
        return operation;
    }

    public PackageManifest? GetManifest() => playModeServices?.ActiveManifest;

    /// <summary>Looks up an asset by name and type. For an unknown name, <see cref="AssetInfo.IsInvalid"/> is true.</summary>
    public AssetInfo GetAssetInfo(string? location, ResourceType resType)
    {
        Type assetType = resType == ResourceType.AllShader ? typeof(object) : typeof(EngineObject);
        AssetInfo info = Require(GetManifest()).ConvertLocationToAssetInfo(PathHelper.GetAddressKey(location, resType), assetType);
        info.resKey = location ?? "";
        return info;
    }

    /// <summary>Loads an asset with its dependencies, downloading what is missing. The callback is never invoked within this call.</summary>
    /// <returns>A shared request that the caller must release once; null, with a logged error and no callback, for an unknown name.</returns>
    public AssetRequest? LoadAssetAsync(string? location, ResourceType resType, Action<AssetRequest>? action) =>
        Require(assetSystemImpl).LoadAssetAsync(GetAssetInfo(location, resType), action);

    /// <summary>
    /// Loads an asset and invokes the callback within this call. If a bundle has to be downloaded, or an asynchronous load of the asset
    /// or its bundles is in progress, both happen later: check <see cref="AssetRequest.isDone"/>.
    /// </summary>
    /// <returns>A shared request that the caller must release once; null, with a logged error and no callback, for an unknown name.</returns>
    public AssetRequest? LoadAssetSync(string? location, ResourceType resType, Action<AssetRequest>? action) =>
        Require(assetSystemImpl).LoadAssetSync(GetAssetInfo(location, resType), action);

    /// <summary>Loads the bundles of a scene asynchronously. The caller opens the scene itself once the request is done.</summary>
    /// <returns>A new request, to be released when the scene is closed (a failed one releases itself); null for an unknown name.</returns>
    public SceneAssetRequest? LoadSceneAsync(string? location) => Require(assetSystemImpl).LoadSceneAsync(GetAssetInfo(location, ResourceType.Scene));

    /// <summary>Loads the bundles of a scene within this call, unless one is being downloaded or opened. The caller opens the scene itself.</summary>
    /// <returns>A new request, to be released when the scene is closed (a failed one releases itself); null for an unknown name.</returns>
    public SceneAssetRequest? LoadSceneSync(string? location) => Require(assetSystemImpl).LoadSceneSync(GetAssetInfo(location, ResourceType.Scene));

    /// <summary>Puts a raw file on the disk by copying, downloading or unzipping it. The callback is never invoked within this call.</summary>
    /// <returns>A shared request that the caller must release once; null if the name is unknown or not that of a raw file.</returns>
    public RawFileRequest? LoadRawFileAsync(string? location, Action<AssetRequest>? action) =>
        Require(assetSystemImpl).LoadRawFileAsync(GetAssetInfo(location, ResourceType.BinaryData), action);

    /// <summary>Puts a raw file on the disk and invokes the callback within this call, or later if the file has to be downloaded.</summary>
    /// <returns>A shared request that the caller must release once; null if the name is unknown or not that of a raw file.</returns>
    /// <exception cref="NotSupportedException">The package is in the web play mode.</exception>
    public RawFileRequest? LoadRawFileSync(string? location, Action<AssetRequest>? action) =>
        Require(assetSystemImpl).LoadRawFileSync(GetAssetInfo(location, ResourceType.BinaryData), action);

    /// <summary>Loads a whole bundle by name, without its dependencies. The caller releases the request; null if there is no such bundle.</summary>
    public AssetRequest? LoadAssetEx(string bundleName, Action<AssetRequest>? action, bool async)
    {
        VarnSystemImpl system = Require(assetSystemImpl);
        BundleInfo? bundle = Require(bundleServices).GetBundleInfoByBundleName(bundleName.ToLowerInvariant());
        return async ? system.LoadAssetAsyncEx(bundle, action) : system.LoadAssetSyncEx(bundle, action);
    }

    public List<BundleInfo> GetDownloadListByTags(IReadOnlyList<string>? tags) => Require(playModeServices).GetDownloadListByTags(tags);

    public List<BundleInfo> GetDownloadListByFilterTags(IReadOnlyList<string>? filterTags, ref uint hasLoadedCnt, ref long hasLoadedSize, bool needFilter) =>
        Require(playModeServices).GetDownloadListByFilterTags(filterTags, ref hasLoadedCnt, ref hasLoadedSize, needFilter);

    public List<BundleInfo> GetDownloadListByTagsAndFilterTags(IReadOnlyList<string>? tags, IReadOnlyList<string>? filterTags, bool needFilter) =>
        Require(playModeServices).GetDownloadListByTagsAndFilterTags(tags, filterTags, needFilter);

    public bool IsIncludeBundleFile(string cacheGUID) => playMode == EPlayMode.EditorSimulateMode || Require(GetManifest()).IsIncludeBundleFile(cacheGUID);

    /// <summary>Unloads everything that was loaded from the package, regardless of reference counts.</summary>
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
                return hostMode.InitializeAsync(PackageName, host.LocationToLower, host.DefaultHostServer, host.FallbackHostServer,
                    host.QueryServices!, host.DefaultHostServers);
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
                throw new NotSupportedException($"{parameters.GetType().Name} does not select a play mode.");
        }
    }

    private void Use(EPlayMode playMode, PlayModeImpl services, InitializeParameters parameters)
    {
        this.playMode = playMode;
        bundleServices = services;
        playModeServices = services;
        assetSystemImpl = new VarnSystemImpl();
        assetSystemImpl.Initialize(PackageName, playMode == EPlayMode.EditorSimulateMode, parameters.LoadingMaxTimeSlice,
            parameters.DecryptionServices, services);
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

    /// <summary>Returns a member that initialization sets, or throws with the reason why it is missing.</summary>
    private T Require<T>(T? member) where T : class
    {
        if (member != null)
            return member;
        DebugCheckInitialize();
        throw new InvalidOperationException($"The package {PackageName} has no manifest.");
    }
}
