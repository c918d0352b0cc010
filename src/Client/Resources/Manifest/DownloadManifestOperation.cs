using System.Globalization;
using Engine.Application;
using QUON.Downloader;

namespace BrennAsset;

/// <summary>Fetches a manifest from the content servers into the cache.</summary>
public sealed class DownloadManifestOperation(IRemoteServices remoteServices, string packageName, string packageVersion) : PackageOperation
{
    private const string TemporaryName = "manifest_zip";
    private const long MaxLength = 128 << 20;

    // Odd requests use the main URL, even ones the fallback URL.
    private static int requestCount;

    private Downloader? downloader;
    private string zipPath = "";
    private string[] urls = [];
    private int wrongAnswers;
    private ESteps steps;

    static DownloadManifestOperation() => App.Ended += static () => requestCount = 0;

    private enum ESteps
    {
        None = 0,
        CheckZip = 1,
        DownloadManifestFile = 2,
        Unzip = 3,
        Success = 4,
        Done = 5,
    }

    protected override void Begin()
    {
        requestCount++;
        zipPath = PersistentHelper.GetCacheManifestFileZipPath(packageName, packageVersion);
        steps = ESteps.CheckZip;
    }

    protected override void Step()
    {
        if (steps == ESteps.CheckZip)
            steps = File.Exists(zipPath) ? ESteps.Unzip : ESteps.DownloadManifestFile;
        if (steps == ESteps.DownloadManifestFile)
            Download();
        if (steps == ESteps.Unzip)
            Unzip();
        if (steps == ESteps.Success)
        {
            steps = ESteps.Done;
            CacheSystem.Delete(zipPath);
            Succeed();
        }
    }

    protected override void ReleaseResources()
    {
        downloader?.Dispose();
        downloader = null;
    }

    private void Download()
    {
        if (downloader == null)
        {
            downloader = new Downloader();
            downloader.Download(CreateTask());
            return;
        }

        downloader.Update();
        if (downloader.state == Downloader.DownloadState.Success)
        {
            ReleaseResources();
            if (File.Exists(zipPath))
            {
                steps = ESteps.Unzip;
                return;
            }

            steps = ESteps.Done;
            Fail("");
        }
        else if (downloader.state == Downloader.DownloadState.DataProcessingError)
        {
            if (downloader.IsNeedReTry())
            {
                UpdateUIController.ShowRetry();
                downloader.ReTry();
                return;
            }

            steps = ESteps.Done;
            Fail(downloader.m_TaskData?.errorCode.ToString(CultureInfo.InvariantCulture) ?? "");
        }
    }

    private DownloaderTaskData CreateTask()
    {
        string fileName = BrennAssetSettingsData.GetManifestBinaryZipFileName(packageName, packageVersion);
        urls = remoteServices.GetRemoteMainURLs(fileName);
        // The downloader begins with the position that served the last file, so after a wrong answer another server must take it.
        if (urls.Length > 0)
            return new DownloaderTaskData([.. urls[wrongAnswers..], .. urls[..wrongAnswers]], 0, zipPath, TemporaryName, resume: false);
        string url = requestCount % 2 == 1 ? remoteServices.GetRemoteMainURL(fileName) : remoteServices.GetRemoteFallbackURL(fileName);
        return new DownloaderTaskData(url, 0, zipPath, TemporaryName, resume: false);
    }

    /// <summary>
    /// Extracts the manifest. Other entries are ignored: they could pose as another package's manifest. An invalid archive, such as a captive portal's page,
    /// is deleted, or the next try would reuse it.
    /// </summary>
    private void Unzip()
    {
        try
        {
            ZipFiles.ExtractOne(zipPath, PersistentHelper.GetCacheManifestFilePath(packageName, packageVersion), MaxLength);
            steps = ESteps.Success;
        }
        catch when (++wrongAnswers < urls.Length)
        {
            // Another server may have it.
            CacheSystem.Delete(zipPath);
            steps = ESteps.DownloadManifestFile;
        }
        catch
        {
            steps = ESteps.Done;
            CacheSystem.Delete(zipPath);
            throw;
        }
    }
}
