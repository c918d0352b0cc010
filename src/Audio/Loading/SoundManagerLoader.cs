using System.Text.Json;
using QUON.Resource;
using varn;

namespace Tovin.NuvoAudio.Runtime;

/// <summary>Starts the audio manager and owns its sound banks: loads them on demand, and unloads idle ones. Main thread only.</summary>
public partial class SoundManagerLoader : IManagedUpdate, IDisposable
{
    public const string SOUND_MANAGER_TEMPLATE_PATH = "soundmanager";

    internal const string LogPrefix = "[NuvoAudio] ";

    // Held for the life of the manager, which refers to the template's mixer and settings.
    private static AssetRequest? templateRequest;

    private readonly int unloadsBefore = VarnSystemImpl.ForcedUnloads;

    private SoundManager? soundManager;

    // Set while this loader waits for the template.
    private TaskCompletionSource? starting;

    static SoundManagerLoader() => App.Ended += static () =>
    {
        Instance = null;
        IsInitialized = false;
        templateRequest = null;
    };

    /// <summary>The loader made by the last <see cref="Init"/>; null before that and after <see cref="Dispose"/>.</summary>
    public static SoundManagerLoader? Instance { get; private set; }

    public static bool IsInitialized { get; private set; }

    /// <summary>Null until the template has been loaded.</summary>
    public AudioAssetRegistry? AssetRegistry { get; private set; }

    /// <summary>
    /// Loads the "soundmanager" template, creates the <see cref="SoundManager"/> and begins to load the banks marked for preloading.
    /// It never throws: after a failure, which is logged, <see cref="IsInitialized"/> is false and it may be called again.
    /// After the resource packages were force-unloaded, as by an update, it replaces the manager and resets the volumes.
    /// </summary>
    public static async Task Init()
    {
        // ForceUnloadAllAssets unloads the mixer and the banks too, and a start that it interrupts never ends.
        if (Instance is { } loader && loader.unloadsBefore != VarnSystemImpl.ForcedUnloads)
            loader.Dispose();
        if (IsInitialized || Instance?.starting != null)
        {
            Log.Warning(LogPrefix + "SoundManagerLoader already initialized or initializing.");
            return;
        }

        Instance = new SoundManagerLoader();
        await Instance.LoadSoundManagerAsync();
    }

    /// <summary>
    /// Unloads all banks and cancels a running start. Call it before the resource packages are force-unloaded, as for an update,
    /// and <see cref="Init"/> afterwards, which replaces the sound manager and resets the volumes. Until then, plays return an empty handle.
    /// </summary>
    public void Dispose()
    {
        soundManager.OrNull()?.SetLoader(null);
        Updates.Remove(this);
        UnloadAllAssets();
        if (Instance == this)
        {
            IsInitialized = false;
            Instance = null;
        }

        FinishStart();
    }

    internal Task LoadSoundManagerAsync()
    {
        starting = new TaskCompletionSource();
        Task started = starting.Task;
        Load(SOUND_MANAGER_TEMPLATE_PATH, ResourceType.PanelTemplate, request =>
        {
            try
            {
                if (Instance == this && CreateSoundManager(request?.asset))
                    (templateRequest, request) = (request, templateRequest);
            }
            catch (Exception e)
            {
                Log.Exception(e);
            }
            finally
            {
                // The request of a failed start, or that of the manager that was replaced.
                request?.Release();
                FinishStart();
            }
        });
        return started;
    }

    internal bool CreateSoundManager(EngineObject? asset)
    {
        if (CloneTemplate(asset) is not { } manager)
            return false;
        // Two managers would lend out the same mixer tracks. Ending plays runs game code, which may start another manager or dispose this loader.
        SoundManagerLoader? current = Instance;
        while (SoundManager.Current is { } old)
            old.ShutDown();
        if (current != Instance)
        {
            EngineObject.Destroy(manager.SceneObject);
            return false;
        }

        manager.SceneObject.KeepAcrossScenes();
        soundManager = manager;
        SoundManager.SetInstance(manager);
        manager.SetLoader(this);
        manager.SceneObject.Active = true;
        InitBank();
        LoadPreloadAssets();
        Updates.Add(this);
        Instance = this;
        IsInitialized = true;
        return true;
    }

    internal void InitBank()
    {
        AssetRegistry = ReadRegistry() ?? new AudioAssetRegistry { Mappings = [] };
        soundManager!.InitializeAudioTypePreferences();
    }

    internal void LoadPreloadAssets()
    {
        foreach (AudioAssetMapping? mapping in AssetRegistry!.Mappings ?? [])
        {
            if (mapping is { Preload: true })
                LoadAudioAssetByKeyAsync(mapping.AssetKey).Forget();
        }
    }

    /// <summary>Starts a load whose callback always comes: within the call, and with null, when the resource system cannot make a request.</summary>
    private static AssetRequest? Load(string key, ResourceType type, Action<AssetRequest?> onLoaded)
    {
        AssetRequest? request = null;
        try
        {
            request = AssetsManager.LoadAssetAsync(key, type, onLoaded);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }

        if (request == null)
            onLoaded(null);
        return request;
    }

    private static SoundManager? CloneTemplate(EngineObject? asset)
    {
        if (asset == null)
        {
            Log.Error($"{LogPrefix}Failed to load SoundManager template from path: {SOUND_MANAGER_TEMPLATE_PATH}");
            return null;
        }

        if (asset is not SceneObject template)
        {
            Log.Error(LogPrefix + "SoundManager template asset is not a SceneObject!");
            return null;
        }

        // The copy must stay inactive until it is linked to the loader.
        template.Active = false;
        SceneObject copy = EngineObject.Clone(template);
        SoundManager? manager = copy.Get<SoundManager>();
        if (manager == null)
        {
            Log.Error(LogPrefix + "SoundManager component not found on template!");
            EngineObject.Destroy(copy);
        }

        return manager;
    }

    private void FinishStart()
    {
        TaskCompletionSource? completion = starting;
        starting = null;
        completion?.SetResult();
    }

    private AudioAssetRegistry? ReadRegistry()
    {
        if (soundManager!._audioAssetRegistryText == null)
        {
            Log.Error(LogPrefix + "AudioAsset registry TextAsset is null!");
            return null;
        }

        try
        {
            return Json.Read<AudioAssetRegistry>(soundManager._audioAssetRegistryText.Text) ?? throw new JsonException("The text is empty.");
        }
        catch (JsonException e)
        {
            Log.Error($"{LogPrefix}AudioAsset registry is not readable: {e.Message}");
            return null;
        }
    }
}
