namespace BrennAsset;

/// <summary>Succeeds immediately: without servers there is no other version.</summary>
public class OfflinePlayModeUpdatePackageManifestOperation : PackageOperation
{
    protected override void Begin() => Succeed();

    protected override void Step() { }
}
