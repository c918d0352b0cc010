/*
 * Builds the names and paths of bundles, configuration files and sound banks by plain string
 * concatenation. Each bundle name starts with the package name, and several helpers then insert
 * TempRelationPath, the flattened lower-case form of the built-in asset root, before the part that
 * tells bundles apart. Nothing here checks that a result exists, so a changed constant or
 * separator alters names silently.
 */
using Engine.Application;

namespace BrennAsset;

/// <summary>Names on which the builder of the packages and the client agree.</summary>
public static class BrennAssetDefine
{
    public const string MainPackageName = "Main";
    public const string CorvoPackageName = "Corvo";
    public const string WavroTag = "Wavro";
    public const string UnzipFileSuffix = ".unzip";
    public const string ConfigRelationPath = "config_files";
    public const string VantileRelationPath = "vantile";
    public const string BRENNASSETS_BUILDIN_PATH = "Assets/BrennAssets/";
    public const string BundleExtensions = ".bundle";
    public const string TempRelationPath = "assets_brennassets";
    /// <summary>
    /// Has no leading dot, unlike BundleExtensions, so it fits as a part inside a name or after a
    /// format that adds the dot itself.
    /// </summary>
    public const string BytesExtensions = "bytes";
    public const string CfgFoderName = "Config";
    public const string BundleFoderName = "Bundles";
    public const string PC = "pc";
    public const string MAC = "mac";
    public const string Android = "android";
    public const string IOS = "ios";
    public const string WeixinMiniGame = "weixinminigame";
    public const string WebGL = "webgl";
    public const string Editor = "editor";
    public const string UnKnownPlatform = "unknown";
    public const string PCBundleFolder = "DataPC";
    public const string MACBundleFolder = "DataMAC";
    public const string AndroidBundleFolder = "DataAndroid";
    public const string IOSBundleFolder = "DataIOS";
    public const string WebGLBundleFolder = "DataWebGL";
    public const string WEIXINMINIGAMEBundleFolder = "DataWeixinMiniGame";
    public const string DefaultBundleFolder = "DataPC";
    public const string MINI_IS_OVER = "MINI_IS_OVER";

    public static string GetShaderBundleName(string packageName) => $"{packageName}_stageshaders{BundleExtensions}";

    public static string GetLuaBundleName(string packageName, string jitFolder, string subName) =>
        $"{packageName}_{TempRelationPath}_lua_{jitFolder}_{subName}{BundleExtensions}";

    /// <summary>
    /// The main scripts use "bytes" as the last name part: "Main" and "x" give
    /// "Main_assets_brennassets_lua_x_bytes.bundle".
    /// </summary>
    public static string GetMainLuaBundleName(string packageName, string jitFolder) => GetLuaBundleName(packageName, jitFolder, BytesExtensions);

    /// <summary>
    /// The format supplies the dot, so pass the extension without one: "Main", "a" and "bytes" give
    /// "Main_assets_brennassets_data_dat_a.bytes".
    /// </summary>
    public static string GetPipelineOutputBundleName(string packageName, string fileName, string extendsions) =>
        $"{packageName}_{TempRelationPath}_data_dat_{fileName}.{extendsions}";

    /// <summary>The bundle name for a folder or file of the project.</summary>
    public static string GetBundleName(string packageName, string srcPath, string extendsions) =>
        $"{packageName}_{srcPath.Replace('/', '_').Replace('\\', '_').Replace('.', '_')}.{extendsions}".ToLowerInvariant();

    /// <summary>The name of the bundle with the custom configuration texts.</summary>
    public static string GetBTreeBundleName(string packageName) => $"{packageName}_{TempRelationPath}_b_tree{BundleExtensions}";

    /// <summary>
    /// The match is case-sensitive: "Assets/BrennAssets/a.dat" becomes "conf/a.dat", while a path
    /// without that root comes back unchanged.
    /// </summary>
    public static string GetEditorBinaryFilePath(string assetPath) => assetPath.Replace("Assets/BrennAssets", "conf", StringComparison.Ordinal);

    /// <summary>The path of a built-in raw file, relative to the streaming folder.</summary>
    public static string GetRawFileStreamAssetsRelationPath(string fileName, string packageName) => $"{packageName}/{fileName}";

    public static string GetConfigStreamingAssetsPath() => $"{Folders.Streaming}/{ConfigRelationPath}";

    /// <summary>
    /// Ends in the same subfolder as the streaming path, so only the root differs between the two.
    /// </summary>
    public static string GetConfPersistentPath() => $"{PathHelper.GetPersistentRootPath()}/{ConfigRelationPath}";

    public static string GetWavroOriginPath() => $"Audio/GeneratedSoundBanks/{GetPlatformName()}";

    /// <summary>
    /// A fixed literal, capitalised unlike the Android constant; GetWavroOriginPath uses it as a
    /// folder name, so changing it moves the bank path.
    /// </summary>
    public static string GetPlatformName() => "Android";
}
