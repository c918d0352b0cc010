using Engine.Assets;
using Engine.Scene;

/// <summary>Hands out the custom configuration texts of the main package.</summary>
public class CustomCfgManager : SingletonBase<CustomCfgManager>
{
    private const string BundleName = "Main_assets_brennassets_b_tree.bundle";

    private Bundle? cfgBundle;

    /// <summary>Loads a whole bundle of the default package by name and gives it to the action. The resource system enters itself here.</summary>
    internal static Action<string, Action<EngineObject?>>? LoadBundle { get; set; }

    public void InitBundle()
    {
        if (cfgBundle == null)
            LoadBundle?.Invoke(BundleName, asset => cfgBundle = asset as Bundle);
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
