using QUON.Resource;

namespace BrennAsset;

/// <summary>An asset as the manifest lists it.</summary>
public sealed class PackageAsset
{
    public const string WAVRO_TAR_PATH = "Assets/BrennAssets/wavro/";

    public static readonly string BinaryAddressPre = ResourceType.BinaryData + "_";

    /// <summary>The key by which the asset is loaded.</summary>
    public string Address = "";
    public string AssetPath = "";
    public string[] AssetTags = [];
    /// <summary>The ID of the bundle that contains the asset.</summary>
    public int BundleID;
    /// <summary>The IDs of the other bundles that the asset depends on.</summary>
    public int[] DependIDs = [];

    /// <summary>True for an asset of the audio banks.</summary>
    public bool IsWavro { get; internal set; }

    public string WavroPersistentPath => field ??= GetWavroPersistentPath();

    /// <summary>The handle that all lookups of this asset share.</summary>
    internal AssetInfo? Handle { get; set; }

    public bool HasTag(string tag) => Array.IndexOf(AssetTags, tag) >= 0;

    public string GetWavroSubFilePath() => AssetPath.Replace(WAVRO_TAR_PATH, "", StringComparison.Ordinal);

    public string GetWavroSubPath() => Address.Replace(BinaryAddressPre, "", StringComparison.Ordinal);

    public string GetWavroPersistentPath() => $"{ResourcePath.persistentDataPath}/{GetWavroSubFilePath()}";
}
