using System.Collections;
using BrennAsset;
using Engine.Application;
using QUON.Resource;

namespace varn;

/// <summary>Loads from the default package. Every load hands out one reference on a shared request, or null for an unknown name.</summary>
public class AssetsManager : StageBehaviourSingle<AssetsManager>
{
    /// <summary>Where the data begins in a bundle's file.</summary>
    public const int EncryptLength = 16;

    private Action? initedNotify;
    private BundleAssetRequest? shaderAsset;

    static AssetsManager() => App.Ended += static () => updateUnusedAssetsImmediate = updateUnusedAssetsNow = false;

    public static bool updateUnusedAssetsImmediate { get; set; }

    /// <summary>Memory is short, or somebody wants it back.</summary>
    public static bool updateUnusedAssetsNow { get; set; }

    /// <summary>How far the shaders are.</summary>
    public float shader_progress => shaderAsset?.progress ?? 0;

    private static ResourcePackage Package
    {
        get
        {
            BrennAssets.DebugCheckDefaultPackageValid();
            return BrennAssets.GetDefaultPackage()!;
        }
    }

    /// <summary>Loads without holding up the frame. The action never runs inside the call.</summary>
    public static AssetRequest? LoadAssetAsync(string? resKey, ResourceType resType, Action<AssetRequest>? action = null) => Package.LoadAssetAsync(resKey, resType, action);

    /// <summary>Loads within the call where that is possible: what has to be downloaded arrives later, so look at <see cref="AssetRequest.isDone"/>.</summary>
    public static AssetRequest? LoadAssetSync(string? resKey, ResourceType resType, Action<AssetRequest>? action = null) => Package.LoadAssetSync(resKey, resType, action);

    /// <summary>Loads a whole bundle by name.</summary>
    public static AssetRequest? LoadAssetAsyncEx(string bundleN, ResourceType resType, Action<AssetRequest>? action = null) => Package.LoadAssetEx(bundleN, action, async: true);

    public static AssetRequest? LoadAssetSyncEx(string bundleN, ResourceType resType, Action<AssetRequest>? action = null) => Package.LoadAssetEx(bundleN, action, async: false);

    /// <summary>Opens the bundles of a scene; the scene itself is opened by the caller.</summary>
    public static SceneAssetRequest? LoadSceneAsync(string? resKey) => Package.LoadSceneAsync(resKey);

    public static SceneAssetRequest? LoadSceneSync(string? resKey) => Package.LoadSceneSync(resKey);

    public static void UnloadScene(SceneAssetRequest? scene) => scene?.Release();

    public static RawFileRequest? LoadRawFileAsync(string? location, Action<AssetRequest>? action = null) => Package.LoadRawFileAsync(location, action);

    public static RawFileRequest? LoadRawFileSync(string? location, Action<AssetRequest>? action = null) => Package.LoadRawFileSync(location, action);

    /// <summary>Opens as many bundles at a time as it can, for loading screens.</summary>
    public static void SetMaxLoadCount() => VarnSystemImpl.SetMaxLoadCount();

    public static void SetNormalLoadCount() => VarnSystemImpl.SetNormalLoadCount();

    /// <summary>Whether assets are on their way.</summary>
    public static bool HasLoadAssets() => BrennAssets.GetDefaultPackage()?.GetAssetSystemImpl()?.LoadingAssets.Count > 0;

    /// <summary>Lets a request that may be done already call back those who came late.</summary>
    public static void InvokeCompleteNoRation(AssetRequest? ar)
    {
        if (ar is { refCount: > 0 })
            ar.assetSystemImpl.PutIntoLoadingList(ar);
    }

    public static void RemoveUnusedAssets() => updateUnusedAssetsNow = true;

    /// <summary>Loads and prepares all shaders, and tells so when that is over, well or not.</summary>
    public void LoadShaderAsync(Action? initedNotify)
    {
        this.initedNotify = initedNotify;
        PreLoadShader();
    }

    public override void Clear()
    {
        if (shaderAsset is { } shaders)
            shaders.assetSystemImpl.ForceUnload(shaders);
        shaderAsset = null;
    }

    protected override void OnInit() => App.LowMemory += OnLowMemory;

    protected override void OnDestroyed()
    {
        App.LowMemory -= OnLowMemory;
        base.OnDestroyed();
    }

    private static void OnLowMemory() => updateUnusedAssetsNow = true;

    private void PreLoadShader()
    {
        LeveledLog.Normal("Start LoadAll Shader");
        string name = BrennAssetDefine.GetShaderBundleName(BrennAssetDefine.MainPackageName);
        shaderAsset = LoadAssetAsyncEx(name, ResourceType.Particle, _ => StartRoutine(LoadAllShaders())) as BundleAssetRequest;
        if (shaderAsset != null)
            return;
        LeveledLog.Error("LoadAll Shader Error...");
        NotifyInited();
    }

    private IEnumerator LoadAllShaders()
    {
        if (shaderAsset is { } shaders)
            yield return shaders.LoadAllAsync();
        LeveledLog.Normal("End LoadAll Shader");
        NotifyInited();
    }

    private void NotifyInited()
    {
        Action? notify = initedNotify;
        initedNotify = null;
        notify?.Invoke();
    }
}
