using Engine.Application;
using Engine.Assets;
using Engine.Scene;

namespace BrennAsset;

/// <summary>Builds the file names of a package's manifest and its companion files.</summary>
public static class BrennAssetSettingsData
{
    private static BrennAssetSettings? setting;

    static BrennAssetSettingsData() => App.Ended += static () => setting = null;

    public static BrennAssetSettings Setting => setting ??= BuiltIn.Load<BrennAssetSettings>("BrennAssetSettings") ?? DataObject.Create<BrennAssetSettings>();

    public static string GetManifestBinaryFileName(string packageName, string packageVersion) =>
        $"{Setting.ManifestFileName}_{packageName}_{packageVersion}.bytes";

    public static string GetManifestBinaryZipFileName(string packageName, string packageVersion) =>
        $"{Setting.ManifestFileName}_{packageName}_{packageVersion}.zip";

    public static string GetManifestJsonFileName(string packageName, string packageVersion) =>
        $"{Setting.ManifestFileName}_{packageName}_{packageVersion}.json";

    public static string GetPackageHashFileName(string packageName, string packageVersion) =>
        $"{Setting.ManifestFileName}_{packageName}_{packageVersion}.hash";

    public static string GetPackageVersionFileName(string packageName) => $"{Setting.ManifestFileName}_{packageName}.version";

    public static string GetReportFileName(string packageName, string packageVersion) => $"BuildReport_{packageName}_{packageVersion}.json";
}
