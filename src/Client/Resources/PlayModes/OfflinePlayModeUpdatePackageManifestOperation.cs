namespace BrennAsset;

/// <summary>Succeeds at once: there is no other version to go to.</summary>
public class OfflinePlayModeUpdatePackageManifestOperation : PackageOperation
{
    protected override void Begin() => Succeed();

    protected override void Step() { }
}
