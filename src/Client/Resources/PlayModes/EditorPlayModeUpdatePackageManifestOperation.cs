namespace BrennAsset;

/// <summary>Succeeds at once: the project's folder has one version.</summary>
public sealed class EditorPlayModeUpdatePackageManifestOperation : OfflinePlayModeUpdatePackageManifestOperation;
