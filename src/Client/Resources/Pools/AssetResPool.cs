/*
 * Keeps one entry per asset name and counts its rents. RentAsset creates or reuses an entry and
 * loads its asset if it has none; RecycleAsset moves an entry whose count drops to zero to
 * noUseList, where it stays loaded for quick reuse. Once that list exceeds cullAbove, CullUpdate,
 * which must be called regularly, evicts the oldest entries in timed passes.
 */
using Engine.Application;
using QUON.Resource;
using varn;

namespace QUON.Common;

/// <summary>Rents out the assets of one type by name, and keeps unused ones loaded for a while.</summary>
public class AssetResPool
{
    private readonly Dictionary<string, AssetResData> pool = [];
    // The entries that are not rented, oldest first.
    private readonly List<AssetResData> noUseList = [];
    private readonly int cullAbove;
    private readonly float cullDelay;
    private readonly uint cullMaxPerPass;
    private bool cullingActive;
    private float cullTime;

    public AssetResPool(ResourceType resType, int cullAbove, float cullDelay, uint cullMaxPerPass)
    {
        this.resType = resType;
        this.cullAbove = cullAbove;
        this.cullDelay = cullDelay;
        startCullDelay = cullDelay;
        // With 0, a pass would return before evicting anything, and culling would never end.
        this.cullMaxPerPass = Math.Max(1, cullMaxPerPass);
    }

    public ResourceType resType { get; }

    /// <summary>The delay in seconds before the first culling pass.</summary>
    public float startCullDelay { get; set; }

    public void RentAsset(string resName, AssetResData.AssetCallBack? callBack, bool aSync)
    {
        if (!pool.TryGetValue(resName, out AssetResData? data))
        {
            data = SimplePool.Rent<AssetResData>();
            (data.key, data.owner) = (resName, this);
            pool.Add(resName, data);
        }
        else if (data.refCounter <= 0)
        {
            // A rented entry must leave the list, or culling would evict it while it is in use.
            noUseList.Remove(data);
        }

        // ForceUnloadAllAssets unloads rented assets too.
        if (data.loader is { loadState: LoadState.Unload })
            data.ReleaseLoader();
        // Added before the load, which may complete within the call and then invokes the callbacks
        // on the list. While another rent's load is running, adding the callback is all that is
        // needed.
        data.AddCallBack(callBack);
        if (data.status == EAssetDataStatus.None)
            Load(data, callBack, aSync);
        else if (data.status != EAssetDataStatus.Loading)
            data.InvokeCallBack(data.loader);
    }

    public void RecycleAsset(string resName, AssetResData.AssetCallBack? callBack)
    {
        if (!pool.TryGetValue(resName, out AssetResData? data))
            return;
        data.RemoveCallBack(callBack);
        if (data.refCounter != 0)
            return;
        noUseList.Add(data);
        if (cullingActive || noUseList.Count <= cullAbove)
            return;
        cullingActive = true;
        cullTime = Time.Now + startCullDelay;
    }

    /// <summary>Releases some of the oldest unused assets if a culling pass is due.</summary>
    public void CullUpdate(float curTime)
    {
        if (!cullingActive || curTime < cullTime)
            return;
        cullTime = curTime + cullDelay;
        // With cullAbove 0, cullMaxPerPass 2 and five unused entries, the passes evict 2, 2 and 1.
        // Only a pass that gets down to cullAbove ends the culling.
        for (uint left = cullMaxPerPass; noUseList.Count > cullAbove; left--)
        {
            if (left == 0)
                return;
            AssetResData oldest = noUseList[0];
            noUseList.RemoveAt(0);
            Evict(oldest);
        }

        cullingActive = false;
    }

    public void ClearAllNoUse()
    {
        AssetResData[] unused = [.. noUseList];
        noUseList.Clear();
        foreach (AssetResData data in unused)
            Evict(data);
    }

    private void Load(AssetResData data, AssetResData.AssetCallBack? callBack, bool aSync)
    {
        data.Load(() => aSync
            ? AssetsManager.LoadAssetAsync(data.key, resType, data.OnResComplete)
            : AssetsManager.LoadAssetSync(data.key, resType, data.OnResComplete));
        // Still Loading without a request means that the load returned null, so OnResComplete
        // won't come. The callback is taken off the list and invoked here with null; the rent
        // still counts and has to be recycled.
        if (data.status != EAssetDataStatus.Loading || data.loader != null)
            return;
        data.status = EAssetDataStatus.Fail;
        data.RemoveCallBackEx(callBack);
        Callbacks.Run(callBack, data.key, static (callBack, key) => callBack(key, null));
    }

    private void Evict(AssetResData data)
    {
        pool.Remove(data.key);
        SimplePool.Recycle(data);
    }
}
