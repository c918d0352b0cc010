using Engine.Application;
using Engine.Assets;
using Engine.Scene;

namespace BrennAsset;

/// <summary>The tags that decide when bundles are downloaded, read from the built-in resources.</summary>
public class BrennAssetConfig : DataObject
{
    public const string RES_CONFIG_PATH = "brenn_asset_config";

    /// <summary>The tags of the base content, which the background download skips.</summary>
    public List<string> BaseTagList = ["Base"];
    public List<string> FirstClassUpdateTagList = [];
    /// <summary>The tags of bundles that are downloaded only when a feature requests them.</summary>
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
