using System.Globalization;
using System.IO.Compression;
using Engine.Application;
using Engine.Web;

namespace Plugins.ORVKStageMailSDK;

/// <summary>The daily log files in a player's cache folder: their names, upload and clean-up.</summary>
internal static class LogArchive
{
    private const string TAG = nameof(ORVKMailSDKLog);
    private const string Pattern = "MailSDKLog_*.txt";

    public static string Day(DateTime time) => time.ToString("yyyyMMdd", CultureInfo.InvariantCulture);

    public static string FileOf(string folder, string day) => $"{folder}/MailSDKLog_{day}.txt";

    /// <summary>Starts uploading the file that was created on a UTC day, if there is one. It is zipped before this returns.</summary>
    public static void Upload(string folder, string day)
    {
        try
        {
            if (Directory.EnumerateFiles(folder, Pattern).FirstOrDefault(file => Day(File.GetCreationTimeUtc(file)) == day) is not { } logFile)
                return;
            string zipName = day + "Upload.zip";
            string zipPath = $"{folder}/{zipName}";
            File.Delete(zipPath);
            Compress(logFile, zipPath);
            if (File.Exists(zipPath))
                Post(File.ReadAllBytes(zipPath), zipName, day).Forget();
            else
                Log.Error("upload log err: zip not found. path = " + zipPath);
        }
        catch (Exception e)
        {
            Log.Error($"{TAG},uploadLogFile exception:{e}");
        }
    }

    public static void DeleteOlderThan(string folder, int wholeDays)
    {
        try
        {
            foreach (string file in Directory.GetFiles(folder, Pattern))
            {
                if ((Time.UtcNow - File.GetLastWriteTimeUtc(file)).Days > wholeDays)
                    File.Delete(file);
            }
        }
        catch (Exception e)
        {
            Log.Error($"{TAG},exception:{e}");
        }
    }

    public static void Compress(string sourceFile, string zipPath)
    {
        // The writer thread may have the file open.
        using var source = new FileStream(sourceFile, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        using var archive = new ZipArchive(File.Create(zipPath), ZipArchiveMode.Create);
        using Stream entry = archive.CreateEntry(Path.GetFileName(sourceFile)).Open();
        source.CopyTo(entry);
    }

    private static async Task Post(byte[] zip, string zipName, string day)
    {
        try
        {
            WebForm form = AssetUpload.Form(zip, zipName);
            form.Add("extra", "");
            form.Add("moduleType", "commondata");
            form.Add("purposeType", "debug");
            form.Add("mediaType", "log");
            form.Add("day", day);
            // Signed before switching threads, while the identity is still that of the log's owner.
            using WebRequest request = AssetUpload.Request(form);
            request.SetHeader("Accept-Encoding", "gzip");
            await Await.MainThread();
            await request.Send().Task;
            if (request.Error.Length > 0)
                throw new HttpRequestException(request.Error);
            UploadLogHttpRes reply = MailJson.Read<UploadLogHttpRes>(request.Reply!.Text);
            if (reply.code == 1)
                ORVKMailSDKLog.Log("upload log file success : " + reply.message);
            else
                ORVKMailSDKLog.LogError("upload log file error : " + reply.message);
        }
        catch (Exception e)
        {
            Log.Error("upload log file error: " + e.Message);
        }
    }
}
