using System.Collections;
using BrennAsset;
using Engine.Application;
using QUON.Resource;

namespace varn;

/// <summary>
/// Loads from the default package, on the main thread. Each load returns one reference to a request, which the caller must release,
/// or null for an unknown name. See <see cref="ResourcePackage"/> for the details.
/// </summary>
public class AssetsManager : StageBehaviourSingle<AssetsManager>
{
    /// <summary>The length of the header that precedes the data in a bundle file.</summary>
    public const int EncryptLength = 16;

    private Action? initedNotify;
    private BundleAssetRequest? shaderAsset;

    static AssetsManager() => App.Ended += static () => updateUnusedAssetsImmediate = updateUnusedAssetsNow = false;

    public static bool updateUnusedAssetsImmediate { get; set; }

    /// <summary>Set on low memory and by <see cref="RemoveUnusedAssets"/>.</summary>
    public static bool updateUnusedAssetsNow { get; set; }

    /// <summary>The progress of the shader bundle's load, from 0 to 1.</summary>
    public float shader_progress => shaderAsset?.progress ?? 0;

    private static ResourcePackage Package
    {
        get
        {
            BrennAssets.DebugCheckDefaultPackageValid();
            return BrennAssets.GetDefaultPackage()!;
        }
    }

    /// <inheritdoc cref="ResourcePackage.LoadAssetAsync"/>
    public static AssetRequest? LoadAssetAsync(string? resKey, ResourceType resType, Action<AssetRequest>? action = null) =>
        Package.LoadAssetAsync(resKey, resType, action);

    /// <inheritdoc cref="ResourcePackage.LoadAssetSync"/>
    public static AssetRequest? LoadAssetSync(string? resKey, ResourceType resType, Action<AssetRequest>? action = null) =>
        Package.LoadAssetSync(resKey, resType, action);

    /// <summary>Loads a whole bundle by name, asynchronously. The caller releases the request; null if there is no such bundle.</summary>
    public static AssetRequest? LoadAssetAsyncEx(string bundleN, ResourceType resType, Action<AssetRequest>? action = null) =>
        Package.LoadAssetEx(bundleN, action, async: true);

    public static AssetRequest? LoadAssetSyncEx(string bundleN, ResourceType resType, Action<AssetRequest>? action = null) =>
        Package.LoadAssetEx(bundleN, action, async: false);

    /// <inheritdoc cref="ResourcePackage.LoadSceneAsync"/>
    public static SceneAssetRequest? LoadSceneAsync(string? resKey) => Package.LoadSceneAsync(resKey);

    /// <inheritdoc cref="ResourcePackage.LoadSceneSync"/>
    public static SceneAssetRequest? LoadSceneSync(string? resKey) => Package.LoadSceneSync(resKey);

    public static void UnloadScene(SceneAssetRequest? scene) => scene?.Release();

    /// <inheritdoc cref="ResourcePackage.LoadRawFileAsync"/>
    public static RawFileRequest? LoadRawFileAsync(string? location, Action<AssetRequest>? action = null) => Package.LoadRawFileAsync(location, action);

    /// <inheritdoc cref="ResourcePackage.LoadRawFileSync"/>
    public static RawFileRequest? LoadRawFileSync(string? location, Action<AssetRequest>? action = null) => Package.LoadRawFileSync(location, action);

    /// <summary>Lifts the limit on how many bundles are opened at once, for loading screens. <see cref="SetNormalLoadCount"/> restores it.</summary>
    public static void SetMaxLoadCount() => VarnSystemImpl.SetMaxLoadCount();

    public static void SetNormalLoadCount() => VarnSystemImpl.SetNormalLoadCount();

    /// <summary>True while any asset of the default package is loading.</summary>
    public static bool HasLoadAssets() => BrennAssets.GetDefaultPackage()?.GetAssetSystemImpl()?.LoadingAssets.Count > 0;

    /// <summary>Invokes, in the next frame, the callbacks that were added to a request after it had completed.</summary>
    public static void InvokeCompleteNoRation(AssetRequest? ar)
    {
        if (ar is { refCount: > 0 })
            ar.assetSystemImpl.PutIntoLoadingList(ar);
    }

    public static void RemoveUnusedAssets() => updateUnusedAssetsNow = true;

    /// <summary>Loads all shaders and compiles the variants listed in "Assets/svc.shadervariants". The callback is invoked on failure too.</summary>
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
        NotifyInited();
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
        BundleAssetRequest? shaders = shaderAsset;
        if (shaders != null)
            yield return shaders.LoadAllAsync();
        // Clear has answered the caller; another load may have begun since.
        if (shaderAsset != shaders)
            yield break;
        LeveledLog.Normal("End LoadAll Shader");
        NotifyInited();
    }

    private void NotifyInited()
    {
        Callbacks.RunOnce(ref initedNotify);
    }
}
