namespace BrennAsset;

/// <summary>Why a package failed to initialize.</summary>
public enum GameResSystemCode
{
    Unknown = 0,
    ManiFestDataError = 1,
    ManifestFileSignError = 2,
    ManiFestVersionError = 3,
    BuildinVersionFileIsNotExisted = 4,
}
