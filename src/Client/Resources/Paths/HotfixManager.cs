using BrennAsset;
using Engine.Application;
using Engine.Web;
using varn;

/// <summary>Synchronous access to raw files and URLs.</summary>
public static class HotfixManager
{
    private const float TimeoutSeconds = 30;

    public static void CopyBinaryDataToPersistentPath()
    {
        LeveledLog.Normal("WavroStage CopyBinaryDataToPersistentPath");
        ResourceCore.CopyWavroToPersistentData();
    }

    /// <summary>Requests a URL and blocks until the reply arrives. Null, with a logged error, on failure or timeout.</summary>
    public static WebReply? LoadFileSync(string url)
    {
        using WebRequest request = WebRequest.Get(url).Send();
        string error = request.Wait(TimeoutSeconds) ? request.Error : $"No answer within {TimeoutSeconds} seconds.";
        if (error.Length == 0)
            return request.Reply;
        LeveledLog.Error(error);
        return null;
    }

    /// <summary>Loads a raw file of the default package, keeps it loaded and returns its path. Null if it is unknown or fails to load.</summary>
    public static string? GetBinaryFilePath(string fileName)
    {
        int dot = fileName.IndexOf('.');
        RawFileRequest? request = BrennAssets.GetDefaultPackage()?.LoadRawFileSync(dot > 0 ? fileName[..dot] : fileName, null);
        if (request is not { isError: true })
            return request?.FilePath;
        // Release a failed request, or every later call would get the same failure.
        request.Release();
        return null;
    }
}
