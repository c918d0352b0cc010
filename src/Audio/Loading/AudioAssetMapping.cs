namespace Tovin.NuvoAudio.Data;

/// <summary>One bank in the registry.</summary>
public class AudioAssetMapping
{
    /// <summary>In lower case, the name of the bank's asset. It must not contain a dot: resource names are cut there.</summary>
    public string? AssetKey;

    public string[]? SoundIDs;

    /// <summary>Loading begins at start-up.</summary>
    public bool Preload;

    /// <summary>The bank is never unloaded for being idle.</summary>
    public bool Persistent;
}
