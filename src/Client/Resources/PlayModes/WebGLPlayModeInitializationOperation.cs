/*
 * Loads a package's manifest by polling one LoadBuildinManifestOperation at a time from Step,
 * which does nothing until Begin has set the first step. A success hands the manifest to the play
 * mode as both its active and its built-in one. A failure of the current resource version leads to
 * an attempt with the client's version before the whole operation fails.
 */
using QUON.Common;

namespace BrennAsset;

/// <summary>Initializes a package from the manifest of the current resource version, or else of the version that shipped.</summary>
public sealed class WebGLPlayModeInitializationOperation(WebGLPlayModeImpl impl, string packageName) : InitializationOperation
{
    private string resVersion = GameVersion.GetResVersion();
    private LoadBuildinManifestOperation? loadBuildinManifestOp;
    private ESteps steps;

    private enum ESteps
    {
        None,
        LoadBuildinManifest,
        Done,
    }

    protected override void Begin() => steps = ESteps.LoadBuildinManifest;

    protected override void Step()
    {
        if (steps != ESteps.LoadBuildinManifest)
            return;
        SetProgressImmediately(loadBuildinManifestOp?.Progress ?? 0);
        if (loadBuildinManifestOp == null)
            OperationSystem.StartOperation(loadBuildinManifestOp = new LoadBuildinManifestOperation(packageName, resVersion));
        Progress = loadBuildinManifestOp.Progress;
        if (!loadBuildinManifestOp.IsDone)
            return;
        if (loadBuildinManifestOp.Status == EOperationStatus.Succeed)
        {
            impl.ActiveManifest = impl.BuildinManifest = loadBuildinManifestOp.Manifest;
            steps = ESteps.Done;
            Succeed();
            return;
        }

        string clientVersion = GameVersion.GetClientResVersion();
        // If "105" fails and the client has "100", "100" is tried next; its failure finds both
        // equal and ends the operation.
        if (resVersion != clientVersion)
        {
            resVersion = clientVersion;
            // Null makes the next Step start an operation for the changed version.
            loadBuildinManifestOp = null;
            return;
        }

        steps = ESteps.Done;
        Fail(loadBuildinManifestOp.Error, loadBuildinManifestOp.ErrorCode);
        SetErrorTip();
    }
}
