/*
 * Supplies the configuration's package name, target version and event names to the steps inherited
 * from UpdatePackageOperation. Manifest, disk space and download failures all report the same
 * event, and the manifest hooks keep their empty defaults.
 */
using BrennAsset;
using QUON.Common;

namespace QUON.HotUpdate;

/// <summary>Updates the configuration package.</summary>
public class UpdateCorvoCfgOperation : UpdatePackageOperation
{
    public const string BiUpdateCfgStart = "BiUpdateCfgStart";
    public const string BiUpdateCfgFailed = "BiUpdateCfgFailed";
    public const string BiUpdateCfgSucceed = "BiUpdateCfgSucceed";

    private protected override string PackageName => BrennAssetDefine.CorvoPackageName;

    private protected override string Version => GameVersion.GetUpdateCfgVersion();

    /// <summary>
    /// The leading space is needed because most log lines append this text directly.
    /// </summary>
    private protected override string LogSuffix => " UpdateCorvoCfgOperation";

    private protected override string ManifestFailedEvent => BiUpdateCfgFailed;

    private protected override string SpaceFailedEvent => BiUpdateCfgFailed;

    private protected override string DownloadFailedEvent => BiUpdateCfgFailed;

    private protected override void ReportBegin() => SDKBIBridge.SendBIEvent(BiUpdateCfgStart);

    private protected override void ReportSuccess() => SDKBIBridge.SendBIEvent(BiUpdateCfgSucceed);
}
