using Engine.Application;

namespace BrennAsset;

/// <summary>Ties the cached manifests to the version of the application that wrote them.</summary>
public sealed class AppFootPrint
{
    private static AppFootPrint? _instance;

    private string _footPrint = "";

    static AppFootPrint() => App.Ended += static () => _instance = null;

    public static AppFootPrint GetAppFootPrint()
    {
        if (_instance == null)
        {
            _instance = new AppFootPrint();
            _instance.Load();
        }

        return _instance;
    }

    public void Load()
    {
        string path = PersistentHelper.GetAppFootPrintFilePath();
        if (File.Exists(path))
            _footPrint = FileUtility.ReadAllText(path);
    }

    /// <summary>Whether another version of the application, or none, was here last.</summary>
    public bool IsDirty() => _footPrint != App.Version;

    /// <summary>Leaves the mark of this version.</summary>
    public void Coverage()
    {
        if (!IsDirty())
            return;
        // Kept only when it is on the disk: else the next start must find the old one.
        FileUtility.CreateFile(PersistentHelper.GetAppFootPrintFilePath(), App.Version);
        _footPrint = App.Version;
    }

    public string GetAppVersion() => _footPrint;
}
