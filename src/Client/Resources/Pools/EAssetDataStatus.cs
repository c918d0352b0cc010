namespace QUON.Common;

/// <summary>How far a pooled asset is.</summary>
public enum EAssetDataStatus
{
    None = 0,
    Loading = 1,
    Success = 2,
    Fail = 3,
}
