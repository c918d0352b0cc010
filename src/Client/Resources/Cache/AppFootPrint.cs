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

    /// <summary>Whether another version of the application, or none, was here last.</summary>
    public bool IsDirty() => footPrint != App.Version;

    /// <summary>Leaves the mark of this version.</summary>
    public void Coverage()
    {
        if (!IsDirty())
            return;
        // Kept only when it is on the disk: else the next start must find the old one.
        FileUtility.CreateFile(PersistentHelper.GetAppFootPrintFilePath(), App.Version);
        footPrint = App.Version;
    }

    public string GetAppVersion() => footPrint;
}
