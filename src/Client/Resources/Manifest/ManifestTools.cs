namespace BrennAsset;

/// <summary>Rules that the client shares with the builder of its packages.</summary>
public static class ManifestTools
{
    /// <summary>The name of a bundle's file on the server and among the built-in files.</summary>
    public static string GetRemoteBundleFileName(int nameStyle, string bundleName, string fileExtension, string fileHash) => nameStyle switch
    {
        1 => $"{fileHash}{fileExtension}",
        4 => $"{StringUtility.RemoveExtension(bundleName)}_{fileHash}{fileExtension}",
        _ => throw new NotImplementedException($"Invalid name style : {nameStyle}"),
    };
}
