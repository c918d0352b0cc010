using BrennAsset;
using Engine.Assets;
using QUON.Resource;
using varn;

/// <summary>Reads the custom configuration files of the main package.</summary>
public class CustomCfgManager : SingletonBase<CustomCfgManager>
{
    private Bundle? cfgBundle;

    public void InitBundle()
    {
        if (cfgBundle == null)
            AssetsManager.LoadAssetSyncEx(BrennAssetDefine.GetBTreeBundleName(BrennAssetDefine.MainPackageName), ResourceType.None,
                request => cfgBundle = request.asset as Bundle);
    }

    /// <summary>The text of "{key}.bytes"; null when there is no such file. <paramref name="suffix"/> is ignored.</summary>
    public string? GetCfg(string key, string suffix)
    {
        InitBundle();
        if (cfgBundle == null)
            return null;
        var asset = cfgBundle.Load<TextAsset>(key + ".bytes");
        if (asset == null)
            return null;
        string text = asset.Text;
        LoadedAssets.Unload(asset);
        return text;
    }
}
