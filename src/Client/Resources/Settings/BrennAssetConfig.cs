using Engine.Application;
using Engine.Assets;
using Engine.Scene;

namespace BrennAsset;

/// <summary>The tags by which bundles are downloaded, as the application's built-in resources set them.</summary>
public class BrennAssetConfig : DataObject
{
    public const string RES_CONFIG_PATH = "brenn_asset_config";

    /// <summary>The base download.</summary>
    public List<string> BaseTagList = ["Base"];
    public List<string> FirstClassUpdateTagList = [];
    /// <summary>Downloaded only when a feature asks for them.</summary>
    public List<string> LazyTagList = [];
    public List<string> ZipBundleList = [];

    private static BrennAssetConfig? instance;

    static BrennAssetConfig() => App.Ended += static () => instance = null;

    [AllowNull]
    public static BrennAssetConfig BrennAssetCfgInstance
    {
        get => instance ??= BuiltIn.Load<BrennAssetConfig>(RES_CONFIG_PATH) ?? Create<BrennAssetConfig>();
        set => instance = value;
    }
}
