using QUON.Common;

namespace BrennAsset;

/// <summary>Starts a package with the newest manifest that is on this device.</summary>
public sealed class HostPlayModeInitializationOperation(HostPlayModeImpl impl, string packageName) : InitializationOperation
{
    private const float ManifestShare = 0.4f;

    private LoadCacheManifestOperation? _loadCacheManifestOp;
    private LoadBuildinManifestOperation? _loadBuildinManifestOp;
    private FindCacheFilesOperation? _cachingOperation;
    private ESteps _steps;

    private enum ESteps
    {
        None,
        CheckAppFootPrint,
        TryLoadCacheManifest,
        LoadBuildinManifest,
        PackageCaching,
        Done,
    }

    protected override void Begin()
    {
        _steps = ESteps.CheckAppFootPrint;
        SetProgress(ManifestShare, 0.2f);
    }

    protected override void Step()
    {
        if (_steps == ESteps.CheckAppFootPrint)
            CheckAppFootPrint();
        if (_steps == ESteps.TryLoadCacheManifest)
            TryLoadCacheManifest();
        if (_steps == ESteps.LoadBuildinManifest)
            LoadBuildinManifest();
        if (_steps == ESteps.PackageCaching)
            CachePackage();
    }

    /// <summary>After an update of the application the manifests in the cache may be older than its own.</summary>
    private void CheckAppFootPrint()
    {
        AppFootPrint footPrint = AppFootPrint.GetAppFootPrint();
        if (!footPrint.IsDirty())
        {
            _steps = ESteps.TryLoadCacheManifest;
            return;
        }

        PersistentHelper.DeleteManifestFolder();
        footPrint.Coverage();
        _steps = ESteps.LoadBuildinManifest;
    }

    private void TryLoadCacheManifest()
    {
        if (_loadCacheManifestOp == null)
            OperationSystem.StartOperation(_loadCacheManifestOp = new LoadCacheManifestOperation(packageName, GameVersion.GetVersion(packageName), impl.LocationToLower));
        if (!_loadCacheManifestOp.IsDone)
            return;
        if (_loadCacheManifestOp.Status == EOperationStatus.Succeed)
            impl.ActiveManifest = _loadCacheManifestOp.Manifest;
        _steps = ESteps.LoadBuildinManifest;
    }

    private void LoadBuildinManifest()
    {
        if (_loadBuildinManifestOp == null)
            OperationSystem.StartOperation(_loadBuildinManifestOp = new LoadBuildinManifestOperation(packageName, GameVersion.GetClientVersion(packageName)));
        Progress = _loadBuildinManifestOp.Progress;
        if (!_loadBuildinManifestOp.IsDone)
            return;
        if (_loadBuildinManifestOp.Status == EOperationStatus.Failed)
        {
            _steps = ESteps.Done;
            Fail(_loadBuildinManifestOp.Error, _loadBuildinManifestOp.ErrorCode);
            return;
        }

        impl.BuildinManifest = _loadBuildinManifestOp.Manifest;
        impl.ActiveManifest ??= _loadBuildinManifestOp.Manifest;
        _steps = ESteps.PackageCaching;
    }

    private void CachePackage()
    {
        if (_cachingOperation == null)
            OperationSystem.StartOperation(_cachingOperation = new FindCacheFilesOperation(packageName));
        Progress = _cachingOperation.Progress;
        SetProgressImmediately(ManifestShare + (1 - ManifestShare) * _cachingOperation.Progress);
        if (!_cachingOperation.IsDone)
            return;
        _steps = ESteps.Done;
        Succeed();
    }
}
