namespace BrennAsset;

/// <summary>Why an asset package could not start.</summary>
public enum GameResSystemCode
{
    Unknown = 0,
    ManiFestDataError = 1,
    ManifestFileSignError = 2,
    ManiFestVersionError = 3,
    BuildinVersionFileIsNotExisted = 4,
}
