using Engine.Application;

namespace BrennAsset;

/// <summary>Brings a package to another version: from the cache if it is there, else from the content servers.</summary>
public sealed class HostPlayModeUpdatePackageManifestOperation(HostPlayModeImpl impl, string packageName, string packageVersion) : PackageOperation
{
    private LoadCacheManifestOperation? _tryLoadCacheManifestOp, _loadCacheManifestOp;
    private DownloadManifestOperation? _downloadManifestOp;
    private ESteps _steps;

    private enum ESteps
    {
        None = 0,
        CheckParams = 1,
        CheckActiveManifest = 2,
        TryLoadCacheManifest = 3,
        DownloadManifest = 4,
        LoadCacheManifest = 5,
        CheckDeserializeManifest = 6,
        Done = 7,
    }

    protected override void Begin() => _steps = ESteps.CheckParams;

    protected override void Step()
    {
        if (_steps == ESteps.CheckParams)
        {
            if (string.IsNullOrEmpty(packageVersion))
            {
                _steps = ESteps.Done;
                Fail("Package version is null or empty.");
                return;
            }

            _steps = ESteps.CheckActiveManifest;
        }

        if (_steps == ESteps.CheckActiveManifest)
        {
            if (impl.ActiveManifest?.PackageVersion == packageVersion)
            {
                _steps = ESteps.Done;
                Succeed();
                return;
            }

            _steps = ESteps.TryLoadCacheManifest;
        }

        if (_steps == ESteps.TryLoadCacheManifest)
            TryLoadCacheManifest();
        if (_steps == ESteps.DownloadManifest)
            DownloadManifest();
        if (_steps == ESteps.LoadCacheManifest)
            LoadCacheManifest();
    }

    private void TryLoadCacheManifest()
    {
        if (_tryLoadCacheManifestOp == null)
            OperationSystem.StartOperation(_tryLoadCacheManifestOp = new LoadCacheManifestOperation(packageName, packageVersion, impl.LocationToLower));
        if (!_tryLoadCacheManifestOp.IsDone)
            return;
        if (_tryLoadCacheManifestOp.Status == EOperationStatus.Succeed)
            Use(_tryLoadCacheManifestOp.Manifest);
        else
            _steps = ESteps.DownloadManifest;
    }

    private void DownloadManifest()
    {
        if (_downloadManifestOp == null)
        {
            Log.Info($"begin download remote manifest: {packageVersion}");
            OperationSystem.StartOperation(_downloadManifestOp = new DownloadManifestOperation(impl, packageName, packageVersion));
        }

        Progress = _downloadManifestOp.Progress;
        if (!_downloadManifestOp.IsDone)
            return;
        if (_downloadManifestOp.Status == EOperationStatus.Succeed)
        {
            _steps = ESteps.LoadCacheManifest;
            return;
        }

        _steps = ESteps.Done;
        Fail(_downloadManifestOp.Error);
        Report("DownloadManifestFailed", Error);
    }

    private void LoadCacheManifest()
    {
        if (_loadCacheManifestOp == null)
        {
            Log.Info($" begin load cache manifest: {packageVersion}");
            OperationSystem.StartOperation(_loadCacheManifestOp = new LoadCacheManifestOperation(packageName, packageVersion, impl.LocationToLower));
        }

        if (!_loadCacheManifestOp.IsDone)
            return;
        if (_loadCacheManifestOp.Status == EOperationStatus.Succeed)
        {
            Use(_loadCacheManifestOp.Manifest);
            Report("LoadCacheManifestSuccess");
            return;
        }

        _steps = ESteps.Done;
        Fail(_loadCacheManifestOp.Error, _loadCacheManifestOp.ErrorCode);
        Report("LoadCacheManifestFailed", Error);
    }

    private void Use(PackageManifest? manifest)
    {
        impl.ActiveManifest = manifest;
        _steps = ESteps.Done;
        Succeed();
    }

    private void Report(string eventName, string? error = null)
    {
        var parameters = new Dictionary<string, object?> { ["packageName"] = packageName, ["packageVersion"] = packageVersion };
        if (error != null)
            parameters["error"] = error;
        SDKBIBridge.SendBIEvent(eventName, parameters);
    }
}
