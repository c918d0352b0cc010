namespace BrennAsset;

/// <summary>A bundle and the place to load it from.</summary>
public sealed class BundleInfo
{
    public readonly PackageBundle Bundle;
    public readonly ELoadMode LoadMode;

    public BundleInfo(PackageBundle bundle, ELoadMode loadMode, string mainURL, string fallbackURL) : this(bundle, loadMode) =>
        (RemoteMainURL, RemoteFallbackURL) = (mainURL, fallbackURL);

    public BundleInfo(PackageBundle bundle, ELoadMode loadMode, string[] mainURLs, string fallbackURL) : this(bundle, loadMode) =>
        (RemoteMainURLs, RemoteFallbackURL) = (mainURLs, fallbackURL);

    public BundleInfo(PackageBundle bundle, ELoadMode loadMode, string editorAssetPath) : this(bundle, loadMode) => EditorAssetPath = editorAssetPath;

    public BundleInfo(PackageBundle bundle, ELoadMode loadMode) => (Bundle, LoadMode) = (bundle, loadMode);

    public enum ELoadMode
    {
        None = 0,
        LoadFromStreaming = 1,
        LoadFromCache = 2,
        LoadFromRemote = 3,
        LoadFromWebGL = 4,
        LoadFromEditor = 5,
    }

    public string RemoteMainURL { get; } = "";

    /// <summary>The download URLs, tried in order; null if there is only <see cref="RemoteMainURL"/>.</summary>
    public string[]? RemoteMainURLs { get; }

    public string RemoteFallbackURL { get; } = "";

    public string EditorAssetPath { get; } = "";

    public static bool IsBuildinJarFile(string streamingPath) => streamingPath.StartsWith("jar:", StringComparison.Ordinal);
}
