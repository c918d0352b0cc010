namespace BrennAsset;

/// <summary>Starts a package with the manifest of the project's folder.</summary>
public sealed class EditorSimulateModeInitializationOperation(EditorSimulateModeImpl impl, string simulateManifestFilePath) : InitializationOperation
{
    private LoadEditorManifestOperation? _loadEditorManifestOp;
    private ESteps _steps;

    private enum ESteps
    {
        None,
        LoadEditorManifest,
        Done,
    }

    protected override void Begin()
    {
        _steps = ESteps.LoadEditorManifest;
        SetProgress(0.8f, 1);
    }

    protected override void Step()
    {
        if (_steps != ESteps.LoadEditorManifest)
            return;
        if (_loadEditorManifestOp == null)
            OperationSystem.StartOperation(_loadEditorManifestOp = new LoadEditorManifestOperation(simulateManifestFilePath));
        if (!_loadEditorManifestOp.IsDone)
            return;
        _steps = ESteps.Done;
        if (_loadEditorManifestOp.Status == EOperationStatus.Succeed)
        {
            impl.ActiveManifest = _loadEditorManifestOp.Manifest;
            Succeed();
            return;
        }

        Fail(_loadEditorManifestOp.Error, _loadEditorManifestOp.ErrorCode);
        SetErrorTip();
    }
}
