/*
 * Supplies the main package's name, target version and event names to the steps inherited from
 * UpdatePackageOperation. Unlike the configuration's update, it reports the manifest's beginning
 * and success and has a separate event for each kind of failure.
 */
using BrennAsset;
using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>Updates the resource package.</summary>
public class UpdateResOperation : UpdatePackageOperation
{
    public const string BI_UpdateResOperationBegin = "UpdateResOperationBegin";
    public const string BI_UpdateResOperationSuccess = "UpdateResOperationSuccess";
    /// <summary>
    /// Despite its general name, this stands for a failed bundle download only; manifest and space
    /// failures have their own events.
    /// </summary>
    public const string BI_UpdateResOperationFail = "UpdateResOperationFail";
    public const string BI_UpdateResOperationUpdateManifestBegin = "UpdateResOperationUpdateManifestBegin";
    public const string BI_UpdateResOperationUpdateManifestSuccess = "UpdateResOperationUpdateManifestSuccess";
    public const string BI_UpdateResOperationUpdateManifestFail = "UpdateResOperationUpdateManifestFail";
    public const string BI_UpdateResOperationOnSpaceNotEnoughFailed = "UpdateResOperationOnSpaceNotEnoughFailed";

    /// <summary>
    /// This name also makes the base class leave out bundles with a lazy tag.
    /// </summary>
    private protected override string PackageName => BrennAssetDefine.MainPackageName;

    /// <summary>
    /// Empty if there is no update record or it names no resource version.
    /// </summary>
    private protected override string Version => GameVersion.GetUpdateResVersion();

    private protected override string ManifestFailedEvent => BI_UpdateResOperationUpdateManifestFail;

    private protected override string SpaceFailedEvent => BI_UpdateResOperationOnSpaceNotEnoughFailed;

    private protected override string DownloadFailedEvent => BI_UpdateResOperationFail;

    private protected override void ReportBegin() => SDKBIBridge.SendEvent(BI_UpdateResOperationBegin);

    private protected override void ReportManifestBegin() => SDKBIBridge.SendEvent(BI_UpdateResOperationUpdateManifestBegin);

    private protected override void ReportManifestSuccess() => SDKBIBridge.SendEvent(BI_UpdateResOperationUpdateManifestSuccess);

    /// <summary>
    /// Sent even if the manifest showed that no bundle was missing.
    /// </summary>
    private protected override void ReportSuccess() => SDKBIBridge.SendEvent(BI_UpdateResOperationSuccess);
}
