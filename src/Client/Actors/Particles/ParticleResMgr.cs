using System.Collections;
using Engine.Application;
using Engine.Scene;
using QUON.Common;
using varn;

namespace QUON.Resource;

/// <summary>Told a copy of an effect, or null when there is none. True when the copy is taken.</summary>
public delegate bool ParticleComplete(string key, SceneObject? gObj);

/// <summary>Makes copies of effects and keeps those that come back. Effects are loaded once.</summary>
public class ParticleResMgr : StageBehaviourSingle<ParticleResMgr>
{
    private const int MostDestroyedPerStep = 20;

    private static readonly Action<SceneObject> destroy = static obj => Destroy(obj);

    private readonly Dictionary<string, SceneObject> templates = [];
    // Kept after the load: they hold the templates.
    private readonly Dictionary<string, AssetRequest> requests = [];
    private readonly CommonCounter<string, SceneObject> cached = new(), taken = new(), surplus = new(true);
    // Effects of which no copy is out.
    private readonly List<string> useless = [];
    private int mostCached = 100;

    /// <summary>How many copies of an effect are kept.</summary>
    public int cacheMaxCount
    {
        get => mostCached;
        set
        {
            if (value > 0)
                mostCached = cached.maxCount = value;
        }
    }

    /// <summary>Hands over a copy, now or when the effect is loaded. The routine that waits for it, if any, can be stopped.</summary>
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

    /// <summary>An active copy of a loaded effect.</summary>
    public SceneObject? GetParticleObj(string key)
    {
        if (string.IsNullOrEmpty(key))
            return null;
        SceneObject? copy = Pop(surplus, key) ?? Pop(cached, key);
        if (copy == null)
        {
            if (!templates.TryGetValue(key, out SceneObject? template) || template == null)
                return null;
            copy = Clone(template);
            copy.Name = key;
        }

        copy.Active = true;
        return copy;
    }

    /// <summary>Takes a copy back.</summary>
    public void AddCache(string key, SceneObject? gObj)
    {
        if (gObj == null)
            return;
        if (string.IsNullOrEmpty(key))
        {
            Destroy(gObj);
            return;
        }

        if (taken.RemoveValue(gObj.Name, gObj) == 0 && !useless.Contains(key))
            useless.Add(key);
        gObj.Name = key;
        gObj.Active = false;
        gObj.Transform.SetParent(tran, keepWorld: false);
        (cached.GetTypeCount(key) < mostCached ? cached : surplus).AddValue(key, gObj);
    }

    /// <summary>The request of an effect, begun if there is none.</summary>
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
        if (batch.isError || batch.GetAsset<SceneObject>() is not { } template || template == null)
            return;
        template.Get<FxSetting>()?.ApplyFx(ParticleManager.s_fx_level);
        template.Name = "_t_" + batch.resKey;
        template.Active = false;
        AddTemplete(batch.resKey, template);
    }

    public void AddTemplete(string key, SceneObject? gObj)
    {
        if (string.IsNullOrEmpty(key) || gObj == null || !templates.TryAdd(key, gObj))
            return;
        if (!useless.Contains(key))
            useless.Add(key);
    }

    /// <summary>Gives up all effects of which no copy is out.</summary>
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

    /// <summary>Gives an instance to the component pool in the next frame: what is being hidden can't be moved elsewhere.</summary>
    public void AddParticleInstanceToCache(ParticleInstance? pi)
    {
        if (pi != null)
            StartRoutine(CacheLater(pi));
    }

    /// <summary>Destroys some of the copies that are too many.</summary>
    internal void DestroySurplus() => surplus.DestroyValue(MostDestroyedPerStep, destroy);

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
            ComponentPool.Instance.AddToCache(pi);
    }

    private IEnumerator Load(string key, ParticleComplete fun)
    {
        if (GetBatchFromParticle(key) is not { } request)
        {
            Answer(fun, key, null);
            yield break;
        }

        while (!request.isDone)
            yield return null;
        // The load may have begun under another spelling of the name.
        if (!request.isError)
            AddTemplete(key, request.GetAsset<SceneObject>());
        Answer(fun, key, GetParticleObj(key));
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
