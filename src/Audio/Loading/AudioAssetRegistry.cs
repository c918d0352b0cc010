namespace Tovin.NuvoAudio.Data;

/// <summary>Says which bank holds which sound. Lookups are case-sensitive, and the first mapping wins.</summary>
public class AudioAssetRegistry
{
    /// <summary>Indexed on first use: assign a new array instead of changing this one.</summary>
    public AudioAssetMapping[]? Mappings;

    private readonly Dictionary<string, string> keysBySound = [];
    private readonly Dictionary<string, AudioAssetMapping> mappingsByKey = [];
    private AudioAssetMapping[]? indexed;

    public bool TryGetAssetKey(string? soundId, [NotNullWhen(true)] out string? assetKey)
    {
        UpdateIndex();
        assetKey = null;
        return !string.IsNullOrEmpty(soundId) && keysBySound.TryGetValue(soundId, out assetKey);
    }

    public bool TryGetMapping(string? assetKey, [NotNullWhen(true)] out AudioAssetMapping? mapping)
    {
        UpdateIndex();
        mapping = null;
        return assetKey != null && mappingsByKey.TryGetValue(assetKey, out mapping);
    }

    /// <summary>Empty for an unknown bank.</summary>
    public string[] GetSoundIDsInAsset(string? assetKey) => TryGetMapping(assetKey, out AudioAssetMapping? mapping) ? mapping.SoundIDs ?? [] : [];

    private void UpdateIndex()
    {
        if (indexed == Mappings)
            return;
        indexed = Mappings;
        keysBySound.Clear();
        mappingsByKey.Clear();
        foreach (AudioAssetMapping? mapping in Mappings ?? [])
        {
            if (mapping?.AssetKey is not { Length: > 0 } key)
                continue;
            mappingsByKey.TryAdd(key, mapping);
            foreach (string soundId in mapping.SoundIDs?.OfType<string>() ?? [])
                keysBySound.TryAdd(soundId, key);
        }
    }
}
