using Engine.Application;
using QUON.Resource;

namespace QUON.Common;

/// <summary>Rents out assets by type and name, for widgets that often change what they show.</summary>
public class AssetResPoolManager : Singleton<AssetResPoolManager>
{
    private const float DefaultCullDelay = 0.2f;
    private const uint DefaultCullMaxPerPass = 2;

    private readonly Dictionary<ResourceType, AssetResPool> mAssetResMap = [];
    private readonly List<AssetResPool> mAssetResList = [];
    private readonly List<AssetResPool> mUnLoadResList = [];

    /// <summary>Creates the pool for a type. If it exists, it is returned with its settings unchanged.</summary>
    /// <param name="unLoad">Whether <see cref="UnLoad"/> releases the pool's unused assets.</param>
    /// <param name="cullAbove">How many unused assets may stay loaded.</param>
    public AssetResPool RegisterPool(ResourceType resType, bool unLoad, int cullAbove = 0, float cullDelay = DefaultCullDelay,
        uint cullMaxPerPass = DefaultCullMaxPerPass)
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

    /// <summary>
    /// Rents an asset; pair each call with <see cref="RecycleAsset"/> and don't release the request. The callback is invoked on the main thread,
    /// within this call if the pool has the asset loaded.
    /// </summary>
    public void RentAsset(ResourceType resType, string? resName, AssetResData.AssetCallBack? callBack, bool aSync = true)
    {
        if (!string.IsNullOrEmpty(resName))
            RegisterPool(resType, unLoad: false).RentAsset(resName, callBack, aSync);
    }

    /// <summary>Returns a rented asset. Pass the rent's callback to cancel it if the asset is still loading.</summary>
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

    protected override void OnInit() => SimplePool.GetInstance().Register<AssetResData>(null, AssetResData.Reset, 32, clearWhenChangeScene: true);
}
