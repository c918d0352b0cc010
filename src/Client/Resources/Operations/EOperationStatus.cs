namespace BrennAsset;

/// <summary>The outcome of a package operation; <see cref="None"/> until it ends.</summary>
public enum EOperationStatus
{
    None = 0,
    Succeed = 1,
    Failed = 2,
}
