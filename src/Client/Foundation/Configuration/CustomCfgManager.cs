using BrennAsset;
using Engine.Assets;
using QUON.Resource;
using varn;

/// <summary>Hands out the custom configuration texts of the main package.</summary>
public class CustomCfgManager : SingletonBase<CustomCfgManager>
{
    private Bundle? cfgBundle;

    public void InitBundle()
    {
        if (cfgBundle == null)
            AssetsManager.LoadAssetSyncEx(BrennAssetDefine.GetBTreeBundleName(BrennAssetDefine.MainPackageName), ResourceType.None, request => cfgBundle = request.asset as Bundle);
    }

    /// <summary>The text of a key; null when there is none. The suffix plays no part.</summary>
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
