/*
 * Brings one package to the version that a subclass names, in steps that Step advances at each
 * call. The manifest is requested once and polled; its success leads to the list of missing
 * bundles, then to a space check and the download, whose end a callback reports through shared
 * fields. Both Finish methods stop the steps and release the downloader before they pass the
 * result to the base class. Subclasses supply the names, the version and the events to report.
 */
using BrennAsset;
using QUON.Downloader;
using varn;

namespace QUON.HotUpdate;

/// <summary>Updates one package: its manifest first, then every bundle that is not cached, built in or marked with a lazy tag.</summary>
public abstract class UpdatePackageOperation : HotUpdateBaseOperation
{
    private const int ManifestTimeOutSeconds = 60;

    private ESteps steps;
    /// <summary>
    /// Null until the manifest has been requested; UpdateManifest tells the first call from later
    /// polls by it.
    /// </summary>
    private BrennAsset.AsyncOperationBase? updateManifestOperation;
    private List<BundleInfo> needLoadBundleInfoList = [];
    private DownloaderManager? downLoaderMgr;
    /// <summary>
    /// The download's callback writes these two and the error code; Step reads them once
    /// onUpdateEnd is true.
    /// </summary>
    private bool checkAllBundlesLoadOk, onUpdateEnd;
    private int downloadErrorCode;

    private enum ESteps
    {
        None = 0,
        Begin = 1,
        UpdateManifest = 2,
        CheckDownloadlist = 3,
        BeginDownloadBundleList = 4,
        OnCheckDownloadBundleList = 5,
        OnSpaceNotEnough = 6,
    }

    private protected abstract string PackageName { get; }

    /// <summary>
    /// Looked up at each use, so the package must have been created before the manifest step, or
    /// the exception is thrown there.
    /// </summary>
    private ResourcePackage Package =>
        BrennAssets.GetPackage(PackageName) ?? throw new InvalidOperationException($"The package {PackageName} has not been created.");

    private protected abstract string Version { get; }

    /// <summary>The text appended to the operation's log lines.</summary>
    private protected virtual string LogSuffix => "";

    private protected abstract string ManifestFailedEvent { get; }

    private protected abstract string SpaceFailedEvent { get; }

    private protected abstract string DownloadFailedEvent { get; }

    /// <summary>The bundles of the active manifest that are neither cached nor built in.</summary>
    public List<BundleInfo> GetDownloadListByTagsAndFilterTags() =>
        BrennAssets.GetDownloadListByTagsAndFilterTags(null, null, needFilter: false, Package) ?? [];

    internal override void InternalOnStart()
    {
        LogStep("InternalOnStart");
        steps = ESteps.Begin;
    }

    /// <summary>
    /// The tests are separate and stand in the order of the steps, so one call can go on from a
    /// finished manifest to a started download. The test for lacking space comes last so that
    /// BeginDownload's refusal is reported in the same call.
    /// </summary>
    private protected override void Step()
    {
        if (steps == ESteps.Begin)
        {
            ReportBegin();
            steps = ESteps.UpdateManifest;
        }

        if (steps == ESteps.UpdateManifest)
            UpdateManifest();
        if (steps == ESteps.CheckDownloadlist)
            CheckDownloadList();
        if (steps == ESteps.BeginDownloadBundleList)
            BeginDownload();
        // Until the callback has set onUpdateEnd, the step is left as it is and nothing happens.
        if (steps == ESteps.OnCheckDownloadBundleList && onUpdateEnd)
            CheckDownload();
        if (steps == ESteps.OnSpaceNotEnough)
        {
            LogStep($"ESteps.OnSpaceNotEnough{LogSuffix}");
            Finish("DiskSpaceNotEnough", SpaceFailedEvent);
        }
    }

    internal override void InternalOnAbort() => DisposeDownloader();

    private protected abstract void ReportBegin();

    private protected virtual void ReportManifestBegin() { }

    private protected virtual void ReportManifestSuccess() { }

    private protected abstract void ReportSuccess();

    private void UpdateManifest()
    {
        // The version comes from a server and becomes part of a file name.
        if (Version.Length > 0 && !PathHelper.IsFileName(Version))
        {
            Finish($"\"{Version}\" is not a valid version of {PackageName}.", ManifestFailedEvent);
            return;
        }

        // The first call only starts the request; its state is looked at from the next call on. An
        // empty version passes the check above and is handed over as it is.
        if (updateManifestOperation == null)
        {
            LogStep($"ESteps.UpdateManifest{LogSuffix}");
            ReportManifestBegin();
            updateManifestOperation = Package.UpdatePackageManifestAsync(Version, ManifestTimeOutSeconds);
            return;
        }

        if (!updateManifestOperation.IsDone)
            return;
        LogStep($"ESteps.UpdateManifest Status,{updateManifestOperation.Status}{LogSuffix}");
        if (updateManifestOperation.Status == EOperationStatus.Succeed)
        {
            ReportManifestSuccess();
            steps = ESteps.CheckDownloadlist;
        }
        else
        {
            Finish(updateManifestOperation.Error, ManifestFailedEvent);
        }
    }

    private void CheckDownloadList()
    {
        Error = "";
        // A null list from the package system counts as empty, and an empty list finishes the
        // update successfully without a downloader.
        needLoadBundleInfoList = GetDownloadListByTagsAndFilterTags();
        // Bundles with a lazy tag are downloaded on demand. Not so the configuration: it is read synchronously.
        if (PackageName == BrennAssetDefine.MainPackageName)
            needLoadBundleInfoList.RemoveAll(static info => info.Bundle.HasTag(BrennAssetConfig.BrennAssetCfgInstance.LazyTagList));
        LogStep($"ESteps.CheckDownloadlist,needLoadBundleInfoList:{needLoadBundleInfoList.Count}{LogSuffix}");
        if (needLoadBundleInfoList.Count > 0)
            steps = ESteps.BeginDownloadBundleList;
        else
            Finish();
    }

    private void BeginDownload()
    {
        // Reset before the start, because the callback may overwrite them afterwards. The code -1
        // cannot pass for success, which needs 0.
        onUpdateEnd = false;
        checkAllBundlesLoadOk = false;
        downloadErrorCode = -1;
        downLoaderMgr = DownloaderManager.Create(1);
        downLoaderMgr.m_RestartFlag = true;
        downLoaderMgr.computeDownloadSpeed = true;
        // Only records the result; the next Step acts on it, so the downloader is not disposed
        // from within its own callback.
        downLoaderMgr.OnUpdateEnd = (complete, errorCode) =>
        {
            checkAllBundlesLoadOk = complete;
            downloadErrorCode = errorCode;
            onUpdateEnd = true;
        };
        downLoaderMgr.OnLoadFileSuccess = ResourceCore.LoadFileSuccess;
        if (UpdateUIController.instance is { } ui)
        {
            ui.RegisterDownLoaderMgr(downLoaderMgr);
            downLoaderMgr.OnUpdateProgress = ui.SetDownLoadInfo;
        }

        foreach (BundleInfo info in needLoadBundleInfoList)
            ResourceCore.AddTask(downLoaderMgr, info, null, putFirst: false);
        LogList();
        downLoaderMgr.SetOffset(downLoaderMgr.GetCurLoadCount(), downLoaderMgr.GetShowDownSize());
        downLoaderMgr.Ready();
        // Measured after all tasks were added and before the start, so a lack of space ends the
        // update with nothing downloaded by this manager.
        if (!EnoughSpace(downLoaderMgr.GetTotalDownSize()))
        {
            steps = ESteps.OnSpaceNotEnough;
            return;
        }

        steps = ESteps.OnCheckDownloadBundleList;
        downLoaderMgr.Start(OperationSystemAgent);
    }

    private void LogList()
    {
        // Ordinal sorting makes the logged list independent of the manifest's order and the
        // device's language.
        string[] lines = [.. needLoadBundleInfoList.Select(static info => $"{info.Bundle.FileHash} , {string.Join(" ", info.Bundle.Tags)}")
            .Order(StringComparer.Ordinal)];
        LogStep($"ESteps.BeginDownloadBundleList,【Normal】准备下载列表:{lines.Length}\n{string.Join("\n", lines)}{(LogSuffix.Length > 0 ? " " + LogSuffix : "")}");
    }

    private void CheckDownload()
    {
        // Both conditions must hold: a complete download with code 5 still fails, and so does an
        // incomplete one with code 0.
        if (checkAllBundlesLoadOk && downloadErrorCode == 0)
        {
            LogStep("ESteps.OnCheckDownloadBundleList");
            Finish();
            return;
        }

        // A damaged manifest asks for files that no server has: without this, every later start would fail, too.
        FileUtility.DeleteFile(PersistentHelper.GetCacheManifestFilePath(PackageName, Version));
        Finish($"DownloadFailedErrorCode:{downloadErrorCode}", DownloadFailedEvent, new() { ["errorCode"] = $"{downloadErrorCode}" });
    }

    /// <summary>
    /// Reached after a complete download and also when nothing was missing, so the success event
    /// does not prove that anything was downloaded.
    /// </summary>
    private void Finish()
    {
        steps = ESteps.None;
        DisposeDownloader();
        Succeed();
        ReportSuccess();
    }

    /// <summary>
    /// The error text goes to the base class along with the event to report; only a failed download
    /// adds details, namely its error code.
    /// </summary>
    private void Finish(string error, string eventName, Dictionary<string, object?>? details = null)
    {
        steps = ESteps.None;
        DisposeDownloader();
        Fail(error, eventName, details);
    }

    /// <summary>
    /// Does nothing if no downloader was created, as after a manifest failure, or if it was already
    /// released.
    /// </summary>
    private void DisposeDownloader()
    {
        downLoaderMgr?.Dispose();
        downLoaderMgr = null;
    }
}
