/*
 * Loads the simulate manifest in a child operation and hands it to the play mode. Begin sets the
 * state, then each Step polls the child until it is done and ends in success or in a failure with
 * an error tip.
 */
namespace BrennAsset;

/// <summary>Initializes a package from the simulate mode's manifest.</summary>
public sealed class EditorSimulateModeInitializationOperation(EditorSimulateModeImpl impl, string simulateManifestFilePath) : InitializationOperation
{
    private LoadEditorManifestOperation? loadEditorManifestOp;
    private ESteps steps;

    private enum ESteps
    {
        None,
        LoadEditorManifest,
        Done,
    }

    protected override void Begin()
    {
        steps = ESteps.LoadEditorManifest;
        SetProgress(0.8f, 1);
    }

    protected override void Step()
    {
        if (steps != ESteps.LoadEditorManifest)
            return;
        // Created by the first Step and only polled by later ones, so the load starts once.
        if (loadEditorManifestOp == null)
            OperationSystem.StartOperation(loadEditorManifestOp = new LoadEditorManifestOperation(simulateManifestFilePath));
        if (!loadEditorManifestOp.IsDone)
            return;
        steps = ESteps.Done;
        if (loadEditorManifestOp.Status == EOperationStatus.Succeed)
        {
            impl.ActiveManifest = loadEditorManifestOp.Manifest;
            Succeed();
            return;
        }

        // Fail comes first, because SetErrorTip reads Error and ErrorCode.
        Fail(loadEditorManifestOp.Error, loadEditorManifestOp.ErrorCode);
        SetErrorTip();
    }
}
