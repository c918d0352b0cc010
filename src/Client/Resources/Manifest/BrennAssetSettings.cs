using Engine.Scene;

namespace BrennAsset;

/// <summary>The settings that the client shares with the builder of its packages.</summary>
public class BrennAssetSettings : DataObject
{
    /// <summary>The magic number at the start of every binary file of the packages.</summary>
    public const uint ManifestFileSign = 0x56454B;

    /// <summary>
    /// The version of the manifest's layout, as the client reads and the builder writes it. A client accepts only its own:
    /// a new one locks out every installed client until it is replaced.
    /// </summary>
    public const string ManifestFileVersion = "1.4.6";

    public string ManifestFileName = "PackageManifest";
}
