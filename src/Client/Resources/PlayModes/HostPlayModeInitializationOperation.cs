/*
 * Prepares a package in host mode in stages that Step runs in order: check the footprint, try the
 * cached manifest, load the built-in one, find the cached files. A dirty footprint skips the
 * cached manifest. The built-in manifest is loaded in either case, and only its failure fails the
 * operation; a cached manifest that can't be loaded is simply replaced by it. The results go to
 * the play mode as ActiveManifest and BuildinManifest.
 */
using QUON.Common;

namespace BrennAsset;

/// <summary>Initializes a package from the cached manifest of the current version, or else from the built-in one.</summary>
public sealed class HostPlayModeInitializationOperation(HostPlayModeImpl impl, string packageName) : InitializationOperation
{
    /// <summary>
    /// The part of the loading bar given to the manifests; finding the cached files fills the rest.
    /// </summary>
    private const float ManifestShare = 0.4f;

    private LoadCacheManifestOperation? loadCacheManifestOp;
    private LoadBuildinManifestOperation? loadBuildinManifestOp;
    private FindCacheFilesOperation? cachingOperation;
    private ESteps steps;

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
        steps = ESteps.CheckAppFootPrint;
        SetProgress(ManifestShare, 0.2f);
    }

    protected override void Step()
    {
        // Separate ifs rather than else branches: a stage that finishes moves steps on, and the
        // next one begins in the same Step. A stage that still waits leaves steps alone, so the
        // later tests fail.
        if (steps == ESteps.CheckAppFootPrint)
            CheckAppFootPrint();
        if (steps == ESteps.TryLoadCacheManifest)
            TryLoadCacheManifest();
        if (steps == ESteps.LoadBuildinManifest)
            LoadBuildinManifest();
        if (steps == ESteps.PackageCaching)
            CachePackage();
    }

    /// <summary>Deletes the cached manifests after an application update, because they may be older than the built-in one.</summary>
    private void CheckAppFootPrint()
    {
        AppFootPrint footPrint = AppFootPrint.GetAppFootPrint();
        if (!footPrint.IsDirty())
        {
            steps = ESteps.TryLoadCacheManifest;
            return;
        }

        try
        {
            // The order matters: if the deletion throws, Coverage is skipped and the footprint
            // isn't renewed while old manifests may remain.
            PersistentHelper.DeleteManifestFolder();
            footPrint.Coverage();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A full or read-only disk: what is built in can still be loaded. The next start tries again.
            BrennLogger.Exception(e);
        }

        // Reached after a failed deletion too, so an old manifest left on the disk isn't loaded in
        // this run.
        steps = ESteps.LoadBuildinManifest;
    }

    private void TryLoadCacheManifest()
    {
        if (loadCacheManifestOp == null)
            OperationSystem.StartOperation(loadCacheManifestOp = new LoadCacheManifestOperation(packageName,
                GameVersion.GetVersion(packageName), impl.LocationToLower));
        if (!loadCacheManifestOp.IsDone)
            return;
        if (loadCacheManifestOp.Status == EOperationStatus.Succeed)
            impl.ActiveManifest = loadCacheManifestOp.Manifest;
        // Failure isn't reported: ActiveManifest then stays as it was, and the next stage fills it
        // if it is null.
        steps = ESteps.LoadBuildinManifest;
    }

    private void LoadBuildinManifest()
    {
        if (loadBuildinManifestOp == null)
            OperationSystem.StartOperation(loadBuildinManifestOp = new LoadBuildinManifestOperation(packageName, GameVersion.GetClientVersion(packageName)));
        Progress = loadBuildinManifestOp.Progress;
        if (!loadBuildinManifestOp.IsDone)
            return;
        if (loadBuildinManifestOp.Status == EOperationStatus.Failed)
        {
            steps = ESteps.Done;
            Fail(loadBuildinManifestOp.Error, loadBuildinManifestOp.ErrorCode);
            return;
        }

        impl.BuildinManifest = loadBuildinManifestOp.Manifest;
        // Keeps a cached manifest that the previous stage activated; the built-in one only fills
        // the gap.
        impl.ActiveManifest ??= loadBuildinManifestOp.Manifest;
        steps = ESteps.PackageCaching;
    }

    private void CachePackage()
    {
        if (cachingOperation == null)
            OperationSystem.StartOperation(cachingOperation = new FindCacheFilesOperation(packageName));
        Progress = cachingOperation.Progress;
        // Maps the progress of the search to the rest of the bar: 0.5 gives 0.4 + 0.6 * 0.5 = 0.7.
        SetProgressImmediately(ManifestShare + (1 - ManifestShare) * cachingOperation.Progress);
        if (!cachingOperation.IsDone)
            return;
        steps = ESteps.Done;
        Succeed();
    }
}
