/*
 * Answers queries about sounds and banks by forwarding them to the loader, which owns the bank
 * data. Sound queries see loaded banks only, while key and id-list queries read the registry and
 * so also cover unloaded ones. Only LoadAudioAssetManually starts a load. Without a loader,
 * results are false, null or empty.
 */
namespace Tovin.NuvoAudio.Runtime;

public partial class SoundManager
{
    /// <summary>False while the sound's bank is not loaded.</summary>
    public bool TryGetEntity(SoundID id, [NotNullWhen(true)] out IAudioEntity? entity, bool logError = true)
    {
        // With a null loader the lookup is skipped, so the out value must be set here.
        entity = null;
        if (loader != null && loader.TryGetEntity(id, out entity))
            return true;
        if (logError)
            Log.Error(id.IsEmpty ? "The SoundID hasn't been assigned yet! " : $"Missing audio entity for SoundID: {id}! ");
        return false;
    }

    /// <inheritdoc cref="SoundIDExtension.GetAudioClip(SoundID)"/>
    public SoundClip? GetAudioClip(SoundID id) => TryGetEntity(id, out IAudioEntity? entity) ? entity.PickNewClip()?.GetAudioClip() : null;

    public SoundClip? GetAudioClip(SoundID id, int velocity) =>
        TryGetEntity(id, out IAudioEntity? entity) ? entity.PickNewClip(velocity)?.GetAudioClip() : null;

    /// <summary>
    /// The stage's numeric value takes the place of the velocity in picking the clip.
    /// </summary>
    public SoundClip? GetAudioClip(SoundID id, PlaybackStage chainedModeStage) => GetAudioClip(id, (int)chainedModeStage);

    public void ResetShuffleInUseState(SoundID id)
    {
        if (TryGetEntity(id, out IAudioEntity? entity))
            entity.ResetShuffleInUseState();
    }

    public void ResetShuffleInUseState()
    {
        // Reaches one entity per id: a duplicate in another loaded bank keeps its state.
        foreach (IAudioEntity entity in loader?.AudioBank.Values ?? [])
            entity.ResetShuffleInUseState();
    }

    /// <summary>
    /// Empty when the application is not playing, the sound is not loaded or its entity has no
    /// IEntityIdentity; the first two also log an error.
    /// </summary>
    public string GetNameByID(SoundID id) => IsAvailable() && TryGetEntity(id, out IAudioEntity? entity) ? (entity as IEntityIdentity)?.Name ?? "" : "";

    /// <summary>True while the application is playing.</summary>
    public bool IsAvailable(bool logError = true)
    {
        if (!App.IsPlaying && logError)
            Log.Error($"{Utility.LogTitle}The method {nameof(GetNameByID).ToWhiteBold()} is {"Runtime Only".ToBold().SetColor(new Color(0, 1, 0))}");
        return App.IsPlaying;
    }

    /// <summary>
    /// Unlike TryGetEntity, logs nothing for a missing sound.
    /// </summary>
    public bool IsIdInBank(SoundID id) => loader?.IsAudioAssetLoadedForSoundID(id) ?? false;

    public bool TryGetAudioAssetKey(SoundID id, [NotNullWhen(true)] out string? assetKey)
    {
        assetKey = null;
        return loader?.AssetRegistry is { } registry && registry.TryGetAssetKey(id, out assetKey);
    }

    public string[] GetSoundIDsInAsset(string? assetKey) => loader?.AssetRegistry?.GetSoundIDsInAsset(assetKey) ?? [];

    /// <summary>
    /// Also false while the bank is still loading.
    /// </summary>
    public bool IsAudioAssetLoaded(string? assetKey) => loader?.IsAudioAssetLoaded(assetKey) ?? false;

    /// <inheritdoc cref="NuvoAudio.LoadAudioAsset"/>
    public Task<bool> LoadAudioAssetManually(SoundID id)
    {
        if (loader != null)
            return loader.EnsureAudioAssetLoadedAsync(id);
        Log.Error(SoundManagerLoader.LogPrefix + "SoundManagerLoader is not initialized!");
        return Task.FromResult(false);
    }
}
