/*
 * Prepares a package without servers in two stages: load the built-in manifest, then find the
 * cached files. Each Step first shows the combined progress, then polls the current stage. A
 * manifest that fails to load ends the operation with an error tip, before the search starts.
 */
using QUON.Common;

namespace BrennAsset;

/// <summary>Initializes a package from the built-in manifest.</summary>
public sealed class OfflinePlayModeInitializationOperation(OfflinePlayModeImpl impl, string packageName) : InitializationOperation
{
    /// <summary>
    /// The manifest's part of the progress; the search for cached files has the other 0.8.
    /// </summary>
    private const float ManifestShare = 0.2f;

    private LoadBuildinManifestOperation? loadBuildinManifestOp;
    private FindCacheFilesOperation? cachingOperation;
    private ESteps steps;

    private enum ESteps
    {
        None,
        LoadBuildinManifest,
        PackageCaching,
        Done,
    }

    /// <summary>
    /// A stage that hasn't started counts as 0. With the manifest loaded and the search at 0.5, the
    /// result is 0.2 * 1 + 0.8 * 0.5 = 0.6.
    /// </summary>
    public float GetProgress() =>
        ManifestShare * (loadBuildinManifestOp?.Progress ?? 0) + (1 - ManifestShare) * (cachingOperation?.Progress ?? 0);

    protected override void Begin() => steps = ESteps.LoadBuildinManifest;

    protected override void Step()
    {
        // Keeps the loading bar untouched before Begin and after the end.
        if (steps is ESteps.None or ESteps.Done)
            return;
        Progress = GetProgress();
        SetProgressImmediately(Progress);
        if (steps == ESteps.LoadBuildinManifest)
            LoadBuildinManifest();
        if (steps == ESteps.PackageCaching)
            CachePackage();
    }

    private void LoadBuildinManifest()
    {
        if (loadBuildinManifestOp == null)
            OperationSystem.StartOperation(loadBuildinManifestOp = new LoadBuildinManifestOperation(packageName, GameVersion.GetClientVersion(packageName)));
        if (!loadBuildinManifestOp.IsDone)
            return;
        if (loadBuildinManifestOp.Status == EOperationStatus.Failed)
        {
            steps = ESteps.Done;
            Fail(loadBuildinManifestOp.Error, loadBuildinManifestOp.ErrorCode);
            SetErrorTip();
            return;
        }

        // Both properties get the same manifest; the setter of ActiveManifest also prepares its
        // path mapping.
        impl.ActiveManifest = impl.BuildinManifest = loadBuildinManifestOp.Manifest;
        steps = ESteps.PackageCaching;
    }

    private void CachePackage()
    {
        if (cachingOperation == null)
            OperationSystem.StartOperation(cachingOperation = new FindCacheFilesOperation(packageName));
        if (!cachingOperation.IsDone)
            return;
        steps = ESteps.Done;
        Succeed();
    }
}
