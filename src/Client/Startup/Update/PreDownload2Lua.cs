using Engine.Application;

/// <summary>The game's entry point for pre-downloading. This client has no pre-download, so it only logs.</summary>
public static class PreDownload2Lua
{
    public static bool isOpenDownloading;

    static PreDownload2Lua() => App.Ended += static () => isOpenDownloading = false;

    public static void StartPreDownload(Action<float>? SetProgressFunc)
    {
        if (!isOpenDownloading)
            Log.Info("PreDownloadManager");
    }
}
