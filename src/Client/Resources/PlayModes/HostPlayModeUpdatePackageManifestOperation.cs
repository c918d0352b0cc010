/*
 * Switches a package to the requested version in stages that Step runs in order. An empty version
 * fails and the version already active succeeds at once. Otherwise the manifest is loaded from the
 * cache; if that fails, it is downloaded and then loaded from the cache again. Both loads end in
 * Use, which activates the manifest only if no other version was requested meanwhile. Failures
 * after the first cache attempt, and a successful load after a download, are also reported as
 * events.
 */
using Engine.Application;

namespace BrennAsset;

/// <summary>Activates the manifest of another version, from the cache or else from the content servers.</summary>
public sealed class HostPlayModeUpdatePackageManifestOperation(HostPlayModeImpl impl, string packageName, string packageVersion) : PackageOperation
{
    /// <summary>
    /// Two fields, because the attempt before the download is already finished when the downloaded
    /// file has to be loaded, and a new operation is needed.
    /// </summary>
    private LoadCacheManifestOperation? tryLoadCacheManifestOp, loadCacheManifestOp;
    private DownloadManifestOperation? downloadManifestOp;
    private ESteps steps;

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

    protected override void Begin() => steps = ESteps.CheckParams;

    protected override void Step()
    {
        if (steps == ESteps.CheckParams)
        {
            if (string.IsNullOrEmpty(packageVersion))
            {
                steps = ESteps.Done;
                Fail("Package version is null or empty.");
                return;
            }

            steps = ESteps.CheckActiveManifest;
        }

        if (steps == ESteps.CheckActiveManifest)
        {
            // A missing active manifest compares as null, which differs from the non-empty
            // version, so the work goes on. Success here still counts as the latest request: with
            // 1.0 active and an update to 1.1 running, asking for 1.0 again makes the one to 1.1
            // fail in Use.
            if (impl.ActiveManifest?.PackageVersion == packageVersion)
            {
                steps = ESteps.Done;
                Succeed();
                return;
            }

            steps = ESteps.TryLoadCacheManifest;
        }

        // A stage that finishes lets the next one start in the same Step; one that waits leaves
        // steps unchanged, and the later tests fail.
        if (steps == ESteps.TryLoadCacheManifest)
            TryLoadCacheManifest();
        if (steps == ESteps.DownloadManifest)
            DownloadManifest();
        if (steps == ESteps.LoadCacheManifest)
            LoadCacheManifest();
    }

    private void TryLoadCacheManifest()
    {
        if (tryLoadCacheManifestOp == null)
            OperationSystem.StartOperation(tryLoadCacheManifestOp = new LoadCacheManifestOperation(packageName, packageVersion, impl.LocationToLower));
        if (!tryLoadCacheManifestOp.IsDone)
            return;
        // Failure here isn't final and isn't reported, since the version may just not be in the
        // cache yet.
        if (tryLoadCacheManifestOp.Status == EOperationStatus.Succeed)
            Use(tryLoadCacheManifestOp.Manifest);
        else
            steps = ESteps.DownloadManifest;
    }

    private void DownloadManifest()
    {
        if (downloadManifestOp == null)
        {
            Log.Info($"begin download remote manifest: {packageVersion}");
            OperationSystem.StartOperation(downloadManifestOp = new DownloadManifestOperation(impl, packageName, packageVersion));
        }

        Progress = downloadManifestOp.Progress;
        if (!downloadManifestOp.IsDone)
            return;
        // The download operation hands over no manifest here; the next stage reads it through the
        // cache, as the first attempt did.
        if (downloadManifestOp.Status == EOperationStatus.Succeed)
        {
            steps = ESteps.LoadCacheManifest;
            return;
        }

        steps = ESteps.Done;
        // Fail comes before Report, which sends the Error of this operation.
        Fail(downloadManifestOp.Error);
        Report("DownloadManifestFailed", Error);
    }

    private void LoadCacheManifest()
    {
        if (loadCacheManifestOp == null)
        {
            Log.Info($" begin load cache manifest: {packageVersion}");
            OperationSystem.StartOperation(loadCacheManifestOp = new LoadCacheManifestOperation(packageName, packageVersion, impl.LocationToLower));
        }

        if (!loadCacheManifestOp.IsDone)
            return;
        if (loadCacheManifestOp.Status == EOperationStatus.Succeed)
        {
            Use(loadCacheManifestOp.Manifest);
            Report("LoadCacheManifestSuccess");
            return;
        }

        steps = ESteps.Done;
        Fail(loadCacheManifestOp.Error, loadCacheManifestOp.ErrorCode);
        Report("LoadCacheManifestFailed", Error);
    }

    private void Use(PackageManifest? manifest)
    {
        // Set for both outcomes, so that no stage runs again after this.
        steps = ESteps.Done;
        // Operations can overlap. If 1.1 finishes loading after 1.2 was requested, it fails here
        // and the active manifest stays untouched.
        if (impl.RequestedVersion != packageVersion)
        {
            Fail($"Version {impl.RequestedVersion} was requested after {packageVersion}.");
            return;
        }

        impl.ActiveManifest = manifest;
        Succeed();
    }

    private void Report(string eventName, string? error = null)
    {
        var parameters = new Dictionary<string, object?> { ["packageName"] = packageName, ["packageVersion"] = packageVersion };
        // The key is present only for failures, so a success event carries just the package's name
        // and version.
        if (error != null)
            parameters["error"] = error;
        SDKBIBridge.SendBIEvent(eventName, parameters);
    }
}
