using System.Collections;
using BrennAsset;
using Engine.Application;
using Engine.Assets;
using QUON.Common;
using QUON.Resource;

namespace varn;

/// <summary>Owns, initializes and updates the two packages: "Corvo" with the configuration and "Main" with everything else.</summary>
public partial class ResourceCore : StageBehaviourSingle<ResourceCore>
{
    public const string EDITOR_BUNDLE_SWITCH = "editor_use_bundle";
    public const string EDITOR_CONFIG_SWITCH = "editor_use_binary_config";
    public const string EDITOR_UPDATE_TEST = "editor_update_test";
    public const string ONLY_TEST_VERSION = "editor_test_version";

    private Action? initCallBack;

    static ResourceCore() => App.Ended += static () => InitFlag = false;

    /// <summary>True once the initialization of the packages has ended.</summary>
    public static bool InitFlag { get; private set; }

    public static bool EditorUseBundle { get => IsOn(EDITOR_BUNDLE_SWITCH); set => Switch(EDITOR_BUNDLE_SWITCH, value); }

    public static bool EditorUseBinaryConfig { get => IsOn(EDITOR_CONFIG_SWITCH); set => Switch(EDITOR_CONFIG_SWITCH, value); }

    public static bool EditorUseUpdateTest { get => IsOn(EDITOR_UPDATE_TEST); set => Switch(EDITOR_UPDATE_TEST, value); }

    public static bool EditorTestVersion { get => IsOn(ONLY_TEST_VERSION); set => Switch(ONLY_TEST_VERSION, value); }

    public ResourcePackage CorvoPackage { get; private set; } = null!;

    /// <summary>The default package.</summary>
    public ResourcePackage MainPackage { get; private set; } = null!;

    public static void CopyWavroToPersistentData() { }

    public static void CopyWavroToPersistentData2() { }

    /// <summary>Initializes both packages. The callback is invoked in a later frame, on failure too.</summary>
    public void Initialize(Action? callBack)
    {
        initCallBack = callBack;
        StartRoutine(InitializeBrennAsset());
    }

    /// <summary>Loads a configuration file synchronously and keeps it loaded. Null if it is missing, broken or not downloaded yet.</summary>
    public byte[]? LoadConfigBinaryData(string? location)
    {
        if (string.IsNullOrEmpty(location) || CorvoPackage?.GetManifest() == null)
            return null;
        AssetRequest? request = CorvoPackage.LoadAssetSync(location, ResourceType.BinaryData, null);
        // Release a failed request, or every later call would get the same failure.
        if (request is { isError: true })
            request.Release();
        return request?.GetAsset<TextAsset>()?.Bytes;
    }

    public override void Clear()
    {
        InitFlag = false;
        ClearDownload();
        awaitedBundles.Clear();
        CorvoPackage.ForceUnloadAllAssets();
        MainPackage.ForceUnloadAllAssets();
    }

    protected override void OnInit()
    {
        BrennAssets.Initialize();
        CorvoPackage = BrennAssets.CreatePackage(BrennAssetDefine.CorvoPackageName);
        MainPackage = BrennAssets.CreatePackage(BrennAssetDefine.MainPackageName);
        BrennAssets.SetDefaultPackage(MainPackage);
        BrennAssets.SetCacheSystemCachedFileVerifyLevel(EVerifyLevel.Low);
    }

    protected override void OnUpdate(float deltaTime) => BrennAssets.Update();

    private static bool IsOn(string key) => Preferences.GetInt(key) != 0;

    private static void Switch(string key, bool on) => Preferences.SetInt(key, on ? 1 : 0);

    private static HostPlayModeParameters HostParameters(string url, string[] urls)
    {
        // A reply of the version service may have only the list of URLs.
        if (url.Length == 0 && urls.Length > 0)
            url = urls[0];
        return new HostPlayModeParameters
        {
            DecryptionServices = new DecryptionServices(),
            QueryServices = new GameQueryServices(),
            DefaultHostServer = url,
            DefaultHostServers = urls,
            FallbackHostServer = url,
        };
    }

    private IEnumerator InitializeBrennAsset()
    {
        StartProgress.Begin(StartProgress.Step.PrepareConfiguration);
        LoadingController.SetProgress(0);
        LoadingController.SetTipsLabel(SystemLangType.InitResSystem);
        yield return null;
        yield return InitializeBrennAssetHotfix();
        LoadingController.SetProgressTween(1, 0);
        InitFlag = true;
        yield return null;
        Callbacks.RunOnce(ref initCallBack);
    }

    /// <summary>A package that is initialized already returns null instead of an operation, which waits one frame.</summary>
    private IEnumerator InitializeBrennAssetHotfix()
    {
        yield return CorvoPackage.InitializeAsync(HostParameters(GameVersion.GetUpdateCfgDownloadAddress(), GameVersion.GetUpdateCfgDownloadAddressV2()));
        StartProgress.Begin(StartProgress.Step.PrepareResources);
        yield return MainPackage.InitializeAsync(HostParameters(GameVersion.GetUpdateResDownloadAddress(), GameVersion.GetUpdateResDownloadAddressV2()));
    }
}
