namespace BrennAsset;

/// <summary>Succeeds immediately: the project folder has only one version.</summary>
public sealed class EditorPlayModeUpdatePackageManifestOperation : OfflinePlayModeUpdatePackageManifestOperation;
