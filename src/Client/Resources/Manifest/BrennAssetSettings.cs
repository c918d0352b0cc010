using Engine.Scene;

namespace BrennAsset;

/// <summary>The settings that the client shares with the builder of its packages.</summary>
public class BrennAssetSettings : DataObject
{
    /// <summary>The magic number at the start of every binary file of the packages.</summary>
    public const uint ManifestFileSign = 0x56454B;
    public const string ManifestFileVersion = "1.4.6";

    public string ManifestFileName = "PackageManifest";
}
