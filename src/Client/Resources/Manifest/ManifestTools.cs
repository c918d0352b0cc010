namespace BrennAsset;

/// <summary>Rules that the client shares with the builder of its packages.</summary>
public static class ManifestTools
{
    /// <summary>The name of a bundle's file on the server and among the built-in files.</summary>
    public static string GetRemoteBundleFileName(int nameStyle, string bundleName, string fileExtension, string fileHash) => nameStyle switch
    {
        1 => $"{fileHash}{fileExtension}",
        4 => $"{StringUtility.RemoveExtension(bundleName)}_{fileHash}{fileExtension}",
        _ => throw UnknownStyle(nameStyle),
    };

    /// <summary>Throws for a style that <see cref="GetRemoteBundleFileName"/> doesn't know.</summary>
    internal static void CheckNameStyle(int nameStyle)
    {
        if (nameStyle is not (1 or 4))
            throw UnknownStyle(nameStyle);
    }

    private static NotImplementedException UnknownStyle(int nameStyle) => new($"Invalid name style : {nameStyle}");
}
