using System.Collections;
using Engine.Application;
using Engine.Scene;
using QUON.Common;
using varn;

namespace QUON.Resource;

/// <summary>Receives a copy of an effect, or null when it can't be loaded. Return true to keep the copy; after false, disposing of it is up to you.</summary>
public delegate bool ParticleComplete(string key, SceneObject? gObj);

/// <summary>Loads each effect template once, hands out copies and caches those that come back.</summary>
public class ParticleResMgr : StageBehaviourSingle<ParticleResMgr>
{
    private const int MaxDestroyedPerStep = 20;

    private static readonly Action<SceneObject> destroy = static obj => Destroy(obj);

    private readonly Dictionary<string, SceneObject> templates = [];
    // Kept after the load: they hold the templates.
    private readonly Dictionary<string, AssetRequest> requests = [];
    private readonly CommonCounter<string, SceneObject> cached = new(), taken = new(), surplus = new(cacheKey: true);
    // Keys without a copy in use.
    private readonly List<string> useless = [];
    private int maxCached = 100;

    /// <summary>The maximum number of cached copies per key. Values below 1 are ignored.</summary>
    public int cacheMaxCount
    {
        get => maxCached;
        set
        {
            if (value > 0)
                maxCached = cached.maxCount = value;
        }
    }

    /// <summary>Delivers a copy, inside the call if the effect is loaded. Otherwise returns the waiting coroutine, which can be stopped to cancel.</summary>
    public Routine? LoadRes(string key, ParticleComplete fun)
    {
        ArgumentNullException.ThrowIfNull(fun);
        if (string.IsNullOrEmpty(key))
        {
            Answer(fun, key, null);
            return null;
        }

        if (GetParticleObj(key) is not { } copy)
            return StartRoutine(Load(key, fun));
        Answer(fun, key, copy);
        return null;
    }

    /// <summary>An active copy, or null when the effect is not loaded. Return it with <see cref="AddCache"/>.</summary>
    public SceneObject? GetParticleObj(string key)
    {
        if (string.IsNullOrEmpty(key))
            return null;
        // ForceUnloadAllAssets unloads effects in use too.
        if (requests.GetValueOrDefault(key) is { loadState: LoadState.Unload })
        {
            useless.Add(key);
            ClearUseless(key);
        }

        SceneObject? copy = Pop(surplus, key) ?? Pop(cached, key);
        if (copy == null)
        {
            if (!templates.TryGetValue(key, out SceneObject? template) || template == null)
                return null;
            copy = Clone(template);
            copy.Name = key;
        }

        copy.Active = true;
        return PooledModel.Track(copy);
    }

    /// <summary>Hides a copy and caches it. Copies above <see cref="cacheMaxCount"/> are destroyed over the next frames.</summary>
    public void AddCache(string key, SceneObject? gObj)
    {
        if (gObj is null)
            return;
        if (string.IsNullOrEmpty(key))
        {
            Destroy(gObj);
            return;
        }

        if (taken.RemoveValue(key, gObj) == 0 && !useless.Contains(key))
            useless.Add(key);
        // A destroyed copy can't be pooled, but it no longer keeps its key in use.
        if (gObj == null)
            return;
        PooledModel.Reset(gObj);
        gObj.Name = key;
        gObj.Transform.SetParent(tran, keepWorld: false);
        (cached.GetTypeCount(key) < maxCached ? cached : surplus).AddValue(key, gObj);
    }

    /// <summary>The key's asset request, started if needed; null for an unknown key. The manager owns it.</summary>
    public AssetRequest? GetBatchFromParticle(string key)
    {
        if (string.IsNullOrEmpty(key))
            return null;
        if (requests.TryGetValue(key, out AssetRequest? request))
            return request;
        request = AssetsManager.LoadAssetAsync(key, ResourceType.Particle, OnParticleComplete);
        if (request != null)
            requests.Add(key, request);
        return request;
    }

    public void OnParticleComplete(AssetRequest batch)
    {
        // Not by batch.resKey: requests are shared, and that is the spelling of the latest caller.
        foreach (var (key, request) in requests)
        {
            if (request == batch)
                AddLoadedTemplate(key, batch);
        }
    }

    public void AddTemplete(string key, SceneObject? gObj)
    {
        if (string.IsNullOrEmpty(key) || gObj == null || !templates.TryAdd(key, gObj))
            return;
        if (!useless.Contains(key))
            useless.Add(key);
    }

    /// <summary>Unloads all effects that have no copy in use.</summary>
    public void ClearAllUseless()
    {
        for (int i = useless.Count - 1; i >= 0; i--)
            ClearUseless(useless[i]);
    }

    public void ClearUseless(string key)
    {
        if (string.IsNullOrEmpty(key) || !useless.Contains(key))
            return;
        DestoryTemplete(key);
        DestoryCache(key);
        DestroyLoadingTask(key);
        useless.Remove(key);
        surplus.DestroyKey(key, destroy);
    }

    public void DestoryTemplete(string key) => templates.Remove(key);

    public void DestoryCache(string key)
    {
        while (Pop(cached, key) is { } copy)
            Destroy(copy);
    }

    public void DestroyLoadingTask(string key)
    {
        if (!requests.Remove(key, out AssetRequest? request))
            return;
        request.RemoveCompleteCallBack(OnParticleComplete);
        request.Release();
    }

    /// <summary>Pools an instance in the next frame, so that it is not reparented while its parent is being deactivated.</summary>
    public void AddParticleInstanceToCache(ParticleInstance? pi)
    {
        if (pi != null)
            StartRoutine(CacheLater(pi));
    }

    internal void DestroySurplus() => surplus.DestroyValue(MaxDestroyedPerStep, destroy);

    protected override void OnUpdate(float deltaTime) => DestroySurplus();

    private static SceneObject? Pop(CommonCounter<string, SceneObject> copies, string key)
    {
        while (copies.PopupValue(key) is { } copy)
        {
            if (copy != null)
                return copy;
        }

        return null;
    }

    private static IEnumerator CacheLater(ParticleInstance pi)
    {
        yield return null;
        if (pi != null)
            ComponentPool.Instance.Return(pi);
    }

    private IEnumerator Load(string key, ParticleComplete fun)
    {
        // Looked up every frame, because a request that DestroyLoadingTask released would never finish.
        AssetRequest? request;
        while ((request = GetBatchFromParticle(key)) is { isDone: false })
            yield return null;
        // An asset that was loaded already is done before its callback runs.
        if (request != null)
            AddLoadedTemplate(key, request);
        Answer(fun, key, GetParticleObj(key));
    }

    private void AddLoadedTemplate(string key, AssetRequest request)
    {
        if (request.isError || request.GetAsset<SceneObject>() is not { } template || template == null)
            return;
        if (!templates.ContainsValue(template))
        {
            template.Get<FxSetting>()?.ApplyFx(ParticleManager.s_fx_level);
            template.Name = "_t_" + key;
            template.Active = false;
        }

        AddTemplete(key, template);
    }

    private void Answer(ParticleComplete fun, string key, SceneObject? copy)
    {
        try
        {
            if (!fun(key, copy) || copy == null)
                return;
            taken.AddValue(key, copy);
            useless.Remove(key);
        }
        catch (Exception e)
        {
            Log.Exception(e);
            AddCache(key, copy);
        }
    }
}
