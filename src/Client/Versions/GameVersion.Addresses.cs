using BrennAsset;

namespace QUON.Common;

// The base URLs of the packages on the content servers.
public sealed partial class GameVersion
{
    public static string GetUpdateCfgDownloadAddress() => PackageUrl(Instance.updateVersion?.confDownloadUrl, BrennAssetDefine.CorvoPackageName);

    /// <summary>All base URLs of the configuration package, to be tried in order.</summary>
    public static string[] GetUpdateCfgDownloadAddressV2() => PackageUrls(Instance.updateVersion?.confDownloadUrls, BrennAssetDefine.CorvoPackageName);

    public static string GetUpdateResDownloadAddress() => PackageUrl(Instance.updateVersion?.resDownloadUrl, BrennAssetDefine.MainPackageName);

    public static string[] GetUpdateResDownloadAddressV2() => PackageUrls(Instance.updateVersion?.resDownloadUrls, BrennAssetDefine.MainPackageName);

    public static string GetWXCDN()
    {
        string? url = Instance.updateVersion?.resDownloadUrl;
        return string.IsNullOrEmpty(url) ? "" : PathHelper.GetRegularPath(Path.Combine(url, CommonDefine.GetPlatform(), GetEnv()));
    }

    private static string PackageUrl(string? url, string packageName) => string.IsNullOrEmpty(url) ? "" : url + Suffix(packageName);

    private static string[] PackageUrls(string[]? urls, string packageName)
    {
        string suffix = Suffix(packageName);
        return urls == null ? [] : Array.ConvertAll(urls, url => url + suffix);
    }

    private static string Suffix(string packageName)
    {
        string env = GetEnv();
        return env.Length == 0 ? $"/{CommonDefine.GetPlatform()}/{packageName}" : $"/{CommonDefine.GetPlatform()}/{env}/{packageName}";
    }
}
