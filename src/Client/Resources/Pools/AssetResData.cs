using varn;

namespace QUON.Common;

/// <summary>An asset that a pool lends, with its borrowers.</summary>
public class AssetResData
{
    private readonly List<AssetCallBack> callBackList = [];

    /// <summary>Told the asset's name and its request; without a request when there is none.</summary>
    public delegate void AssetCallBack(string key, AssetRequest? request);

    /// <summary>The borrowers: those who came, less those who left.</summary>
    public int refCounter { get; private set; }

    public string key { get; internal set; } = "";

    public EAssetDataStatus status { get; internal set; }

    /// <summary>Holds one reference.</summary>
    public AssetRequest? loader { get; internal set; }

    public AssetResPool? owner { get; internal set; }

    public void AddCallBack(AssetCallBack? callBack)
    {
        refCounter++;
        if (callBack != null)
            callBackList.Add(callBack);
    }

    public void RemoveCallBack(AssetCallBack? callBack)
    {
        refCounter--;
        RemoveCallBackEx(callBack);
    }

    public void RemoveCallBackEx(AssetCallBack? callBack)
    {
        if (callBack != null)
            callBackList.Remove(callBack);
    }

    /// <summary>Calls all who wait, the last first.</summary>
    public void InvokeCallBack(AssetRequest? ar)
    {
        while (callBackList.Count > 0)
        {
            AssetCallBack callBack = callBackList[^1];
            callBackList.RemoveAt(callBackList.Count - 1);
            callBack(key, ar);
        }
    }

    public void Clear()
    {
        callBackList.Clear();
        GiveBackLoader();
        refCounter = 0;
        owner = null;
    }

    public static void Reset(AssetResData data) => data.Clear();

    /// <summary>The next rent loads anew.</summary>
    internal void GiveBackLoader()
    {
        status = EAssetDataStatus.None;
        if (loader == null)
            return;
        loader.RemoveCompleteCallBack(OnResComplete);
        loader.Release();
        loader = null;
    }

    /// <summary>The request is done. It is shared with others, so only this entry is told.</summary>
    internal void OnResComplete(AssetRequest request)
    {
        status = request.isError ? EAssetDataStatus.Fail : EAssetDataStatus.Success;
        InvokeCallBack(request);
    }
}
