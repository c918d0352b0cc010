namespace QUON.Common;

/// <summary>The load state of a pooled asset.</summary>
public enum EAssetDataStatus
{
    None = 0,
    Loading = 1,
    Success = 2,
    Fail = 3,
}
