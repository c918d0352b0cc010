using BrennAsset;
using Engine.Application;
using QUON.Common;
using QUON.Downloader;
using varn;

namespace QUON.HotUpdate;

/// <summary>Brings one package to a version: its manifest first, then every bundle that is neither in the cache nor in the application's package.</summary>
public abstract class UpdatePackageOperation : HotUpdateBaseOperation
{
    private const int ManifestTimeOutSeconds = 60;

    private ESteps _steps;
    private BrennAsset.AsyncOperationBase? _updateManifestOperation;
    private List<BundleInfo> needLoadBundleInfoList = [];
    private DownloaderManager? m_DownLoaderMgr;
    private bool _checkAllBundlesLoadOk, _onUpdateEnd;
    private int _downloadErrorCode;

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

    private ResourcePackage Package => BrennAssets.GetPackage(PackageName) ?? throw new InvalidOperationException($"The package {PackageName} has not been started.");

    private protected abstract string Version { get; }

    /// <summary>What the operation's log lines end with.</summary>
    private protected virtual string LogSuffix => "";

    private protected abstract string ManifestFailedEvent { get; }

    private protected abstract string SpaceFailedEvent { get; }

    private protected abstract string DownloadFailedEvent { get; }

    /// <summary>Everything that this version of the package needs and this device lacks.</summary>
    public List<BundleInfo> GetDownloadListByTagsAndFilterTags() =>
        BrennAssets.GetDownloadListByTagsAndFilterTags(null, null, false, Package) ?? [];

    internal override void InternalOnStart()
    {
        LogStep("InternalOnStart");
        _steps = ESteps.Begin;
    }

    internal override void InternalOnUpdate()
    {
        if (_steps == ESteps.Begin)
        {
            TellBegin();
            _steps = ESteps.UpdateManifest;
        }

        if (_steps == ESteps.UpdateManifest)
            UpdateManifest();
        if (_steps == ESteps.CheckDownloadlist)
            CheckDownloadList();
        if (_steps == ESteps.BeginDownloadBundleList)
            BeginDownload();
        if (_steps == ESteps.OnCheckDownloadBundleList && _onUpdateEnd)
            CheckDownload();
        if (_steps == ESteps.OnSpaceNotEnough)
        {
            LogStep($"ESteps.OnSpaceNotEnough{LogSuffix}");
            Finish("DiskSpaceNotEnough", SpaceFailedEvent);
        }
    }

    internal override void InternalOnAbort() => DropDownloader();

    private protected abstract void TellBegin();

    private protected virtual void TellManifestBegin() { }

    private protected virtual void TellManifestSuccess() { }

    private protected abstract void TellSuccess();

    private void UpdateManifest()
    {
        // The version comes from a server and becomes the name of a file.
        if (Version.Length > 0 && !PathHelper.IsFileName(Version))
        {
            Finish($"\"{Version}\" can't be a version of {PackageName}.", ManifestFailedEvent);
            return;
        }

        if (_updateManifestOperation == null)
        {
            LogStep($"ESteps.UpdateManifest{LogSuffix}");
            TellManifestBegin();
            _updateManifestOperation = Package.UpdatePackageManifestAsync(Version, ManifestTimeOutSeconds);
            return;
        }

        if (!_updateManifestOperation.IsDone)
            return;
        LogStep($"ESteps.UpdateManifest Status,{_updateManifestOperation.Status}{LogSuffix}");
        if (_updateManifestOperation.Status == BrennAsset.EOperationStatus.Succeed)
        {
            TellManifestSuccess();
            _steps = ESteps.CheckDownloadlist;
        }
        else
        {
            Finish(_updateManifestOperation.Error, ManifestFailedEvent);
        }
    }

    private void CheckDownloadList()
    {
        Error = "";
        needLoadBundleInfoList = GetDownloadListByTagsAndFilterTags();
        LogStep($"ESteps.CheckDownloadlist,needLoadBundleInfoList:{needLoadBundleInfoList.Count}{LogSuffix}");
        if (needLoadBundleInfoList.Count > 0)
            _steps = ESteps.BeginDownloadBundleList;
        else
            Finish();
    }

    private void BeginDownload()
    {
        (_onUpdateEnd, _checkAllBundlesLoadOk, _downloadErrorCode) = (false, false, -1);
        m_DownLoaderMgr = DownloaderManager.Create(1);
        m_DownLoaderMgr.m_RestartFlag = true;
        m_DownLoaderMgr.computeDownloadSpeed = true;
        m_DownLoaderMgr.OnUpdateEnd = (complete, errorCode) => (_checkAllBundlesLoadOk, _downloadErrorCode, _onUpdateEnd) = (complete, errorCode, true);
        m_DownLoaderMgr.OnLoadFileSuccess = ResourceCore.LoadFileSuccess;
        if (UpdateUIController.instance is { } ui)
        {
            ui.RegisterDownLoaderMgr(m_DownLoaderMgr);
            m_DownLoaderMgr.OnUpdateProgress = ui.SetDownLoadInfo;
        }

        foreach (BundleInfo info in needLoadBundleInfoList)
            ResourceCore.AddTask(m_DownLoaderMgr, info, null, putFirst: false);
        LogList();
        m_DownLoaderMgr.SetOffset(m_DownLoaderMgr.GetCurLoadCount(), m_DownLoaderMgr.GetShowDownSize());
        m_DownLoaderMgr.Ready();
        if (!EnoughSpace(m_DownLoaderMgr.GetTotalDownSize()))
        {
            _steps = ESteps.OnSpaceNotEnough;
            return;
        }

        _steps = ESteps.OnCheckDownloadBundleList;
        m_DownLoaderMgr.Start(OperationSystemAgent);
    }

    private void LogList()
    {
        string[] lines = [.. needLoadBundleInfoList.Select(static info => $"{info.Bundle.FileHash} , {string.Join(" ", info.Bundle.Tags)}").Order(StringComparer.Ordinal)];
        LogStep($"ESteps.BeginDownloadBundleList,【Normal】准备下载列表:{lines.Length}\n{string.Join("\n", lines)}{(LogSuffix.Length > 0 ? " " + LogSuffix : "")}");
    }

    private void CheckDownload()
    {
        if (_checkAllBundlesLoadOk && _downloadErrorCode == 0)
        {
            LogStep("ESteps.OnCheckDownloadBundleList");
            Finish();
            return;
        }

        Finish($"DownloadFailedErrorCode:{_downloadErrorCode}", DownloadFailedEvent, new() { ["errorCode"] = $"{_downloadErrorCode}" });
    }

    private void Finish()
    {
        _steps = ESteps.None;
        DropDownloader();
        Succeed();
        TellSuccess();
    }

    private void Finish(string error, string eventName, Dictionary<string, object?>? details = null)
    {
        _steps = ESteps.None;
        DropDownloader();
        Fail(error, eventName, details);
    }

    private void DropDownloader()
    {
        m_DownLoaderMgr?.Dispose();
        m_DownLoaderMgr = null;
    }
}
