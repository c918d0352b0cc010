using QUON.Common;

namespace BrennAsset;

/// <summary>Starts a package with the manifest that came with the application.</summary>
public sealed class OfflinePlayModeInitializationOperation(OfflinePlayModeImpl impl, string packageName) : InitializationOperation
{
    private const float ManifestShare = 0.2f;

    private LoadBuildinManifestOperation? _loadBuildinManifestOp;
    private FindCacheFilesOperation? _cachingOperation;
    private ESteps _steps;

    private enum ESteps
    {
        None,
        LoadBuildinManifest,
        PackageCaching,
        Done,
    }

    public float GetProgress() =>
        ManifestShare * (_loadBuildinManifestOp?.Progress ?? 0) + (1 - ManifestShare) * (_cachingOperation?.Progress ?? 0);

    protected override void Begin() => _steps = ESteps.LoadBuildinManifest;

    protected override void Step()
    {
        if (_steps is ESteps.None or ESteps.Done)
            return;
        Progress = GetProgress();
        SetProgressImmediately(Progress);
        if (_steps == ESteps.LoadBuildinManifest)
            LoadBuildinManifest();
        if (_steps == ESteps.PackageCaching)
            CachePackage();
    }

    private void LoadBuildinManifest()
    {
        if (_loadBuildinManifestOp == null)
            OperationSystem.StartOperation(_loadBuildinManifestOp = new LoadBuildinManifestOperation(packageName, GameVersion.GetClientVersion(packageName)));
        if (!_loadBuildinManifestOp.IsDone)
            return;
        if (_loadBuildinManifestOp.Status == EOperationStatus.Failed)
        {
            _steps = ESteps.Done;
            Fail(_loadBuildinManifestOp.Error, _loadBuildinManifestOp.ErrorCode);
            SetErrorTip();
            return;
        }

        impl.ActiveManifest = impl.BuildinManifest = _loadBuildinManifestOp.Manifest;
        _steps = ESteps.PackageCaching;
    }

    private void CachePackage()
    {
        if (_cachingOperation == null)
            OperationSystem.StartOperation(_cachingOperation = new FindCacheFilesOperation(packageName));
        if (!_cachingOperation.IsDone)
            return;
        _steps = ESteps.Done;
        Succeed();
    }
}
