using BrennAsset;
using Engine.Application;
using Engine.Web;
using varn;

/// <summary>Plain files for code that can't wait.</summary>
public static class HotfixManager
{
    private const float LongestWait = 30;

    public static void CopyBinaryDataToPersistentPath()
    {
        LeveledLog.Normal("WavroStage CopyBinaryDataToPersistentPath");
        ResourceCore.CopyWavroToPersistentData();
    }

    /// <summary>Reads an address and waits for it on the spot; null when that fails.</summary>
    public static WebReply? LoadFileSync(string url)
    {
        using WebRequest request = WebRequest.Get(url).Send();
        string error = request.Wait(LongestWait) ? request.Error : $"No answer within {LongestWait} seconds.";
        if (error.Length == 0)
            return request.Reply;
        LeveledLog.Error(error);
        return null;
    }

    /// <summary>Where a raw file of the default package lies on the disk; null when there is none. It stays loaded.</summary>
    public static string? GetBinaryFilePath(string fileName)
    {
        int dot = fileName.IndexOf('.');
        RawFileRequest? request = BrennAssets.GetDefaultPackage()?.LoadRawFileSync(dot > 0 ? fileName[..dot] : fileName, null);
        if (request is not { isError: true })
            return request?.FilePath;
        // Kept, a failure would be the answer for ever.
        request.Release();
        return null;
    }
}
