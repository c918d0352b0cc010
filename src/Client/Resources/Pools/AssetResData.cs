using Engine.Application;
using varn;

namespace QUON.Common;

/// <summary>An entry of an <see cref="AssetResPool"/>: one asset's request, its rent count and its pending callbacks.</summary>
public class AssetResData
{
    private readonly List<AssetCallBack> callBackList = [];
    // Changes when the entry returns to its pool, which a callback may cause.
    private int life;

    /// <summary>Receives the asset's name and request. The request is null for an unknown name; the pool releases it.</summary>
    public delegate void AssetCallBack(string key, AssetRequest? request);

    /// <summary>The number of rents that have not been recycled.</summary>
    public int refCounter { get; private set; }

    public string key { get; internal set; } = "";

    public EAssetDataStatus status { get; internal set; }

    /// <summary>The asset's request, to which this entry holds one reference.</summary>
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

    /// <summary>Invokes and removes all pending callbacks, newest first.</summary>
    public void InvokeCallBack(AssetRequest? ar)
    {
        for (int current = life; current == life && callBackList.Count > 0;)
        {
            AssetCallBack callBack = callBackList[^1];
            callBackList.RemoveAt(callBackList.Count - 1);
            Callbacks.Run(callBack, (key, ar), static (callBack, end) => callBack(end.key, end.ar));
        }
    }

    /// <summary>Sets the request that a load has returned, unless a callback has already returned this entry to its pool.</summary>
    internal void Load(Func<AssetRequest?> load)
    {
        int current = life;
        status = EAssetDataStatus.Loading;
        AssetRequest? request = load();
        if (current == life)
            loader = request;
    }

    public void Clear()
    {
        life++;
        callBackList.Clear();
        ReleaseLoader();
        refCounter = 0;
        owner = null;
    }

    public static void Reset(AssetResData data) => data.Clear();

    /// <summary>Releases the request, so that the next rent loads the asset again.</summary>
    internal void ReleaseLoader()
    {
        status = EAssetDataStatus.None;
        if (loader == null)
            return;
        loader.RemoveCompleteCallBack(OnResComplete);
        loader.Release();
        loader = null;
    }

    /// <summary>Completes only this entry: entries for other names of the same asset share the request and have their own callback.</summary>
    internal void OnResComplete(AssetRequest request)
    {
        // Within a synchronous load, callbacks that rent the asset again need it already.
        loader ??= request;
        status = request.isError ? EAssetDataStatus.Fail : EAssetDataStatus.Success;
        InvokeCallBack(request);
    }
}
