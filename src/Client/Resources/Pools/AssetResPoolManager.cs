using Engine.Application;
using QUON.Resource;

namespace QUON.Common;

/// <summary>Lends assets by kind and name, for widgets that change what they show all the time.</summary>
public class AssetResPoolManager : Singleton<AssetResPoolManager>
{
    private const float DefaultCullDelay = 0.2f;
    private const uint DefaultCullMaxPerPass = 2;

    private readonly Dictionary<ResourceType, AssetResPool> mAssetResMap = [];
    private readonly List<AssetResPool> mAssetResList = [];
    private readonly List<AssetResPool> mUnLoadResList = [];

    /// <summary>Makes the pool of a kind. The first settings count.</summary>
    /// <param name="unLoad">Whether <see cref="UnLoad"/> empties it.</param>
    /// <param name="cullAbove">How many assets without borrower may stay.</param>
    public AssetResPool RegisterPool(ResourceType resType, bool unLoad, int cullAbove = 0, float cullDelay = DefaultCullDelay, uint cullMaxPerPass = DefaultCullMaxPerPass)
    {
        if (mAssetResMap.TryGetValue(resType, out AssetResPool? pool))
            return pool;
        pool = new AssetResPool(resType, cullAbove, cullDelay, cullMaxPerPass);
        mAssetResMap.Add(resType, pool);
        mAssetResList.Add(pool);
        if (unLoad)
            mUnLoadResList.Add(pool);
        return pool;
    }

    /// <summary>Borrows an asset. One that is loaded is handed over within the call.</summary>
    public void RentAsset(ResourceType resType, string? resName, AssetResData.AssetCallBack? callBack, bool aSync = true)
    {
        if (!string.IsNullOrEmpty(resName))
            RegisterPool(resType, false).RentAsset(resName, callBack, aSync);
    }

    /// <summary>Gives an asset back. With the callback of the rent, one that still waits is never called.</summary>
    public void RecycleAsset(ResourceType resType, string? resName, AssetResData.AssetCallBack? callBack = null)
    {
        if (!string.IsNullOrEmpty(resName) && mAssetResMap.TryGetValue(resType, out AssetResPool? pool))
            pool.RecycleAsset(resName, callBack);
    }

    public void UnLoad()
    {
        foreach (AssetResPool pool in mUnLoadResList)
            pool.ClearAllNoUse();
    }

    public override void OnUpdate(float deltaTime)
    {
        float now = Time.Now;
        for (int i = 0; i < mAssetResList.Count; i++)
            mAssetResList[i].CullUpdate(now);
    }

    protected override void OnInit() => SimplePool.GetInstance().Register<AssetResData>(null, AssetResData.Reset, 32, true);
}
