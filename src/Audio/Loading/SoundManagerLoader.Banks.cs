using QUON.Resource;
using varn;

namespace Tovin.NuvoAudio.Runtime;

public partial class SoundManagerLoader
{
    /// <summary>The real time for which a bank stays loaded after its last traced play.</summary>
    public const float UNLOAD_DELAY_SECONDS = 49;

    private readonly Dictionary<string, IAudioEntity> audioBank = [];
    private readonly Dictionary<string, AssetTraceInfo> assetTraces = [];

    // In order of registration, which decides who owns an id that two banks hold.
    private readonly List<AssetTraceInfo> loadedBanks = [];
    private readonly List<string> keysToUnload = new(16);

    /// <summary>The sounds of all loaded banks by id.</summary>
    public IReadOnlyDictionary<string, IAudioEntity> AudioBank => audioBank;

    /// <inheritdoc cref="NuvoAudio.LoadAudioAsset"/>
    public async Task<bool> EnsureAudioAssetLoadedAsync(SoundID soundId)
    {
        if (IsAudioAssetLoadedForSoundID(soundId))
            return true;
        if (AssetRegistry == null)
        {
            Log.Error(LogPrefix + "AudioAsset registry is null!");
            return false;
        }
        if (!AssetRegistry.TryGetAssetKey(soundId, out string? assetKey))
        {
            Log.Error($"{LogPrefix}SoundID '{soundId}' not found in registry!");
            return false;
        }

        await LoadAudioAssetByKeyAsync(assetKey);
        bool isFound = IsAudioAssetLoadedForSoundID(soundId);
        if (!isFound && IsAudioAssetLoaded(assetKey))
            Log.Warning($"{LogPrefix}AudioAsset '{assetKey}' is loaded but SoundID '{soundId}' not found in bank!");
        return isFound;
    }

    /// <inheritdoc cref="NuvoAudio.IsAudioAssetLoaded"/>
    public bool IsAudioAssetLoaded(string? assetKey) => FindTrace(assetKey) is { IsAssetRequestSuccess: true };

    public bool IsAudioAssetLoadedForSoundID(SoundID id) => TryGetEntity(id, out _);

    public bool TryGetEntity(SoundID id, [NotNullWhen(true)] out IAudioEntity? entity) => audioBank.TryGetValue(id.ToString(), out entity);

    /// <summary>Reports the start of a play, which keeps its bank loaded until <see cref="RemoveSoundTrace"/>. An untraced bank stays loaded.</summary>
    /// <param name="sequenceId">The caller's own number for this play, above 0.</param>
    public void AddSoundTrace(SoundID soundId, int sequenceId)
    {
        if (TracedKey(soundId, sequenceId) is not { } assetKey)
            return;
        AssetTraceInfo trace = GetOrCreateAssetTrace(assetKey);
        trace.soundids.Add(sequenceId);
        trace.unloadTime = 0;
    }

    /// <summary>Reports the end of a play. After the last one, a bank that is not persistent is unloaded in <see cref="UNLOAD_DELAY_SECONDS"/>.</summary>
    public void RemoveSoundTrace(SoundID soundId, int sequenceId)
    {
        if (FindTrace(TracedKey(soundId, sequenceId)) is not { } trace)
            return;
        trace.soundids.Remove(sequenceId);
        if (trace is { soundids.Count: 0, isPersistent: false, unloadTime: <= 0 })
            trace.unloadTime = Time.Real + UNLOAD_DELAY_SECONDS;
    }

    /// <summary>A new dictionary of the loaded banks by key, with the number of sounds that the registry lists and the number of traced plays.</summary>
    public Dictionary<string, (int SoundCount, int PlayCount)> GetLoadedAssetsInfo() =>
        loadedBanks.ToDictionary(bank => bank.AssetKey, bank => (AssetRegistry?.GetSoundIDsInAsset(bank.AssetKey).Length ?? 0, bank.soundids.Count));

    public void ManagedUpdate()
    {
        if (!IsInitialized || assetTraces.Count == 0)
            return;
        float now = Time.Real;
        keysToUnload.Clear();
        foreach (AssetTraceInfo trace in assetTraces.Values)
        {
            if (trace.unloadTime > 0 && now >= trace.unloadTime && !trace.IsLoading)
                keysToUnload.Add(trace.AssetKey);
        }

        foreach (string assetKey in keysToUnload)
            UnloadAudioAsset(assetKey, force: false);
    }

    /// <summary>Unloads every bank, including persistent ones and those in use. Plays that wait for a bank get the empty handle.</summary>
    public void UnloadAllAssets()
    {
        foreach (AssetTraceInfo trace in assetTraces.Values)
            trace.Abandon();
        assetTraces.Clear();
        loadedBanks.Clear();
        audioBank.Clear();
    }

    internal AssetTraceInfo GetOrCreateAssetTrace(string assetKey)
    {
        if (!assetTraces.TryGetValue(assetKey, out AssetTraceInfo? trace))
            assetTraces.Add(assetKey, trace = new AssetTraceInfo(assetKey));
        if (AssetRegistry != null && AssetRegistry.TryGetMapping(assetKey, out AudioAssetMapping? mapping))
            trace.isPersistent = mapping.Persistent;
        return trace;
    }

    /// <summary>Joins a running load and retries a failed one.</summary>
    internal Task LoadAudioAssetByKeyAsync(string? assetKey)
    {
        if (string.IsNullOrEmpty(assetKey))
            return Task.CompletedTask;
        AssetTraceInfo trace = GetOrCreateAssetTrace(assetKey);
        if (!trace.IsLoading && !trace.IsAssetRequestSuccess)
            BeginLoad(trace);
        return trace.IsAssetRequestDone ? Task.CompletedTask : Await.Until(() => HasLoadEnded(trace));
    }

    internal void RegisterAudioAsset(string assetKey, AudioAsset? asset, AssetRequest? request)
    {
        AssetTraceInfo trace = GetOrCreateAssetTrace(assetKey);
        trace.assetRequest = request;
        if (asset == null || !TryCollectEntities(asset, trace.Entities))
        {
            Fail(trace, "Failed to register AudioAsset: " + assetKey);
            return;
        }

        trace.assetRequestStatus = EAssetRequestStatus.DoneWithSuccess;
        loadedBanks.Add(trace);
        EnterEntities(trace);
    }

    internal void UnloadAudioAsset(string? assetKey, bool force)
    {
        if (FindTrace(assetKey) is not { } trace || (!force && (trace.isPersistent || trace.soundids.Count > 0)))
            return;
        foreach (AudioEntity entity in trace.Entities)
        {
            if (audioBank.GetValueOrDefault(entity.ID!) == entity)
                audioBank.Remove(entity.ID!);
        }

        trace.Abandon();
        assetTraces.Remove(trace.AssetKey);
        loadedBanks.Remove(trace);
        // An id that this bank owned passes to the next loaded bank that holds it.
        loadedBanks.ForEach(EnterEntities);
    }

    private static void Fail(AssetTraceInfo trace, string message)
    {
        Log.Error(LogPrefix + message);
        trace.Abandon();
    }

    private static bool HasLoadEnded(AssetTraceInfo trace)
    {
        // A request that its package has force-unloaded never invokes its callback.
        if (trace is { IsLoading: true, assetRequest.loadState: LoadState.Unload })
            Fail(trace, "Failed to load AudioAsset: " + trace.AssetKey.ToLowerInvariant());
        return trace.IsAssetRequestDone;
    }

    private AssetTraceInfo? FindTrace(string? assetKey) => assetKey == null ? null : assetTraces.GetValueOrDefault(assetKey);

    private string? TracedKey(SoundID soundId, int sequenceId) =>
        sequenceId > 0 && AssetRegistry != null && AssetRegistry.TryGetAssetKey(soundId, out string? assetKey) ? assetKey : null;

    private void BeginLoad(AssetTraceInfo trace)
    {
        string loadKey = trace.AssetKey.ToLowerInvariant();
        trace.assetRequestStatus = EAssetRequestStatus.RequestBegined;
        AssetRequest? started = Load(loadKey, ResourceType.ScriptObject, request =>
        {
            // Unloaded in the meantime, which has released the request.
            if (!trace.IsLoading)
                return;
            trace.assetRequest = request;
            if (request?.asset == null)
                Fail(trace, "Failed to load AudioAsset: " + loadKey);
            else if (request.asset is AudioAsset asset)
                RegisterAudioAsset(trace.AssetKey, asset, request);
            else
                Fail(trace, $"Asset at {loadKey} is not an AudioAsset!");
        });
        if (trace.IsLoading)
            trace.assetRequest = started;
    }

    private bool TryCollectEntities(AudioAsset asset, List<AudioEntity> into)
    {
        try
        {
            asset.LinkPlaybackGroup(soundManager.OrNull()?.Setting.GlobalPlaybackGroup);
            foreach (AudioEntity entity in asset.GetAllAudioEntities().OfType<AudioEntity>().Where(static entity => entity.Validate()))
            {
                entity.LinkPlaybackGroup(asset.PlaybackGroup);
                into.Add(entity);
            }

            return true;
        }
        catch (Exception e)
        {
            Log.Exception(e, asset);
            return false;
        }
    }

    private void EnterEntities(AssetTraceInfo bank)
    {
        foreach (AudioEntity entity in bank.Entities)
            audioBank.TryAdd(entity.ID!, entity);
    }
}
