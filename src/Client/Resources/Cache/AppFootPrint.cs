using Engine.Application;

namespace BrennAsset;

/// <summary>Ties the cached manifests to the version of the application that wrote them.</summary>
public sealed class AppFootPrint
{
    private static AppFootPrint? instance;

    private string footPrint = "";

    static AppFootPrint() => App.Ended += static () => instance = null;

    public static AppFootPrint GetAppFootPrint()
    {
        if (instance == null)
        {
            instance = new AppFootPrint();
            instance.Load();
        }

        return instance;
    }

    public void Load()
    {
        string path = PersistentHelper.GetAppFootPrintFilePath();
        if (File.Exists(path))
            footPrint = FileUtility.ReadAllText(path);
    }

    /// <summary>True on the first start and after the application's version has changed.</summary>
    public bool IsDirty() => footPrint != App.Version;

    /// <summary>Saves the current application version as the footprint.</summary>
    public void Coverage()
    {
        if (!IsDirty())
            return;
        // Write the file first: if that throws, the footprint must stay dirty.
        FileUtility.CreateFile(PersistentHelper.GetAppFootPrintFilePath(), App.Version);
        footPrint = App.Version;
    }

    public string GetAppVersion() => footPrint;
}
