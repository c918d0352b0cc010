using QUON.Common;

namespace BrennAsset;

/// <summary>Starts a package with the manifest of the newest version; when that is not there, with the application's own.</summary>
public sealed class WebGLPlayModeInitializationOperation(WebGLPlayModeImpl impl, string packageName) : InitializationOperation
{
    private string _resVersion = GameVersion.GetResVersion();
    private LoadBuildinManifestOperation? _loadBuildinManifestOp;
    private ESteps _steps;

    private enum ESteps
    {
        None,
        LoadBuildinManifest,
        Done,
    }

    protected override void Begin() => _steps = ESteps.LoadBuildinManifest;

    protected override void Step()
    {
        if (_steps != ESteps.LoadBuildinManifest)
            return;
        SetProgressImmediately(_loadBuildinManifestOp?.Progress ?? 0);
        if (_loadBuildinManifestOp == null)
            OperationSystem.StartOperation(_loadBuildinManifestOp = new LoadBuildinManifestOperation(packageName, _resVersion));
        Progress = _loadBuildinManifestOp.Progress;
        if (!_loadBuildinManifestOp.IsDone)
            return;
        if (_loadBuildinManifestOp.Status == EOperationStatus.Succeed)
        {
            impl.ActiveManifest = impl.BuildinManifest = _loadBuildinManifestOp.Manifest;
            _steps = ESteps.Done;
            Succeed();
            return;
        }

        string clientVersion = GameVersion.GetClientResVersion();
        if (_resVersion != clientVersion)
        {
            _resVersion = clientVersion;
            _loadBuildinManifestOp = null;
            return;
        }

        _steps = ESteps.Done;
        Fail(_loadBuildinManifestOp.Error, _loadBuildinManifestOp.ErrorCode);
        SetErrorTip();
    }
}
