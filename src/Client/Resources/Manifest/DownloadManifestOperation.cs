using Engine.Application;
using QUON.Downloader;

namespace BrennAsset;

/// <summary>Fetches a manifest from the content servers into the cache.</summary>
public sealed class DownloadManifestOperation(IRemoteServices remoteServices, string packageName, string packageVersion) : PackageOperation
{
    private const string TemporaryName = "manifest_zip";

    // Odd ones take the main address, even ones the other.
    private static int _requestCount;

    private Downloader? _downloader;
    private string _zipPath = "";
    private ESteps _steps;

    static DownloadManifestOperation() => App.Ended += static () => _requestCount = 0;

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
        _requestCount++;
        _zipPath = PersistentHelper.GetCacheManifestFileZipPath(packageName, packageVersion);
        _steps = ESteps.CheckZip;
    }

    protected override void Step()
    {
        if (_steps == ESteps.CheckZip)
            _steps = File.Exists(_zipPath) ? ESteps.Unzip : ESteps.DownloadManifestFile;
        if (_steps == ESteps.DownloadManifestFile)
            Download();
        if (_steps == ESteps.Unzip)
            Unzip();
        if (_steps == ESteps.Success)
        {
            _steps = ESteps.Done;
            File.Delete(_zipPath);
            Succeed();
        }
    }

    protected override void GiveBack()
    {
        _downloader?.Dispose();
        _downloader = null;
    }

    private void Download()
    {
        if (_downloader == null)
        {
            _downloader = new Downloader();
            _downloader.Download(CreateTask());
            return;
        }

        _downloader.Update();
        if (_downloader.state == Downloader.DownloadState.Success)
        {
            GiveBack();
            if (File.Exists(_zipPath))
            {
                _steps = ESteps.Unzip;
                return;
            }

            _steps = ESteps.Done;
            Fail("");
        }
        else if (_downloader.state == Downloader.DownloadState.DataProcessingError)
        {
            if (_downloader.IsNeedReTry())
            {
                _downloader.ReTry();
                return;
            }

            _steps = ESteps.Done;
            Fail($"{_downloader.m_TaskData?.errorCode}");
        }
    }

    private DownloaderTaskData CreateTask()
    {
        string fileName = BrennAssetSettingsData.GetManifestBinaryZipFileName(packageName, packageVersion);
        string[] urls = remoteServices.GetRemoteMainURLs(fileName);
        if (urls.Length > 0)
            return new DownloaderTaskData(urls, 0, _zipPath, TemporaryName, false);
        string url = _requestCount % 2 == 1 ? remoteServices.GetRemoteMainURL(fileName) : remoteServices.GetRemoteFallbackURL(fileName);
        return new DownloaderTaskData(url, 0, _zipPath, TemporaryName, false);
    }

    /// <summary>What is no archive, such as the page of a sign-in, must go: the next try would take it for the download.</summary>
    private void Unzip()
    {
        try
        {
            // What is there of this version is over, with its digest.
            new CachedManifest(packageName, packageVersion).Delete();
            ZipFiles.Extract(_zipPath, PersistentHelper.GetMainfestFileDirectory());
            _steps = ESteps.Success;
        }
        catch
        {
            _steps = ESteps.Done;
            File.Delete(_zipPath);
            throw;
        }
    }
}
