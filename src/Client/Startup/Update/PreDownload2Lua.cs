using Engine.Application;

/// <summary>Where the game asks for a download in advance. This client has none.</summary>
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
