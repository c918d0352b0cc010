namespace BrennAsset;

/// <summary>How an operation of the asset packages stands.</summary>
public enum EOperationStatus
{
    None = 0,
    Succeed = 1,
    Failed = 2,
}
