/*
 * Holds the fixed name parts from which paths are joined: ResourcePath, for example, builds
 * DataAndroid/data_dat/config.zip below the persistent folder.
 */
namespace QUON.Resource;

/// <summary>Names of folders and files that builds, servers and the client share.</summary>
public static class ResourceConst
{
    public const string PackResRoot = "PackResRoot";
    public const string ConfigZipName = "config.zip";
    /// <summary>
    /// A format string: with 12 for {0} it gives config_12.zip.
    /// </summary>
    public const string ConfigZipNameWithVersion = "config_{0}.zip";
    public const string ConfigFileListName = "confighash.bytes";
    public const string ConfigFileListNameWithVersion = "confighash_{0}.bytes";
    public const string CombineAnimFolser = "anim_combine";
    public const string PreBundleFolder = "PreDownload";
    public const string ConfFolder = "data_dat";
    public const string SceneRoot_Low = "_res";
    public const string SceneRoot_Medium = "_medium";
    public const string SceneRoot_High = "_high";
    public const string SceneInfo_Root = "SceneNodeRefData";
    /// <summary>
    /// Ends with a slash, unlike the other folder names here, so a name can be appended directly.
    /// </summary>
    public const string ScenePath = "Assets/Scenes/level_process/";
    public const string FileListName = "filelist";

    /// <summary>
    /// Both properties below return this value, so changing it also moves persistentBundlePath and
    /// the config paths under it.
    /// </summary>
    public static readonly string PkgBundleFolder = "DataAndroid";

    public static string PackageBundleFolder => PkgBundleFolder;

    public static string BundleFolder => PkgBundleFolder;
}
