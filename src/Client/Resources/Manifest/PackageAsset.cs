using QUON.Resource;

namespace BrennAsset;

/// <summary>An asset as the manifest lists it.</summary>
public sealed class PackageAsset
{
    public const string WAVRO_TAR_PATH = "Assets/BrennAssets/wavro/";

    public static readonly string BinaryAddressPre = ResourceType.BinaryData + "_";

    /// <summary>The key by which it is asked for.</summary>
    public string Address = "";
    public string AssetPath = "";
    public string[] AssetTags = [];
    /// <summary>The bundle that holds it.</summary>
    public int BundleID;
    /// <summary>The other bundles that it needs.</summary>
    public int[] DependIDs = [];

    /// <summary>Whether it belongs to the audio banks.</summary>
    public bool IsWavro { get; internal set; }

    public string WavroPersistentPath => field ??= GetWavroPersistentPath();

    /// <summary>The handle that all who ask for it share.</summary>
    internal AssetInfo? Handle { get; set; }

    public bool HasTag(string tag) => Array.IndexOf(AssetTags, tag) >= 0;

    public string GetWavroSubFilePath() => AssetPath.Replace(WAVRO_TAR_PATH, "", StringComparison.Ordinal);

    public string GetWavroSubPath() => Address.Replace(BinaryAddressPre, "", StringComparison.Ordinal);

    public string GetWavroPersistentPath() => $"{ResourcePath.persistentDataPath}/{GetWavroSubFilePath()}";
}
