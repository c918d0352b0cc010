using varn;

namespace Tovin.NuvoAudio.Runtime;

public enum EAssetRequestStatus
{
    None,
    RequestBegined,
    DoneWithFailure,
    DoneWithSuccess,
}

/// <summary>The loader's record of one bank: its load and the plays that keep it loaded.</summary>
public class AssetTraceInfo(string assetKey)
{
    /// <summary>The sequence numbers of the traced plays.</summary>
    public readonly HashSet<int> soundids = [];

    public bool isPersistent;

    /// <summary>The real time at which the idle bank is unloaded; 0 when no unload is pending.</summary>
    public float unloadTime;

    /// <summary>The loader holds one reference on it.</summary>
    public AssetRequest? assetRequest;

    public EAssetRequestStatus assetRequestStatus;

    /// <summary>As written in the registry.</summary>
    public string AssetKey => assetKey;

    public bool IsAssetRequestDone => IsAssetRequestSuccess || IsAssetRequestFailure;

    public bool IsAssetRequestSuccess => assetRequestStatus == EAssetRequestStatus.DoneWithSuccess;

    public bool IsAssetRequestFailure => assetRequestStatus == EAssetRequestStatus.DoneWithFailure;

    /// <summary>The valid sounds of the loaded bank.</summary>
    internal List<AudioEntity> Entities { get; } = [];

    internal bool IsLoading => assetRequestStatus == EAssetRequestStatus.RequestBegined;

    /// <summary>Gives up the bank, which also ends the wait of callers for a running load.</summary>
    internal void Abandon()
    {
        assetRequest?.Release();
        assetRequest = null;
        assetRequestStatus = EAssetRequestStatus.DoneWithFailure;
        Entities.Clear();
    }
}
