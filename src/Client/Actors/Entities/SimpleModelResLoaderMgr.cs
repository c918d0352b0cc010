using Engine.Application;
using Engine.Scene;
using QUON.Resource;
using varn;
using ModelCallback = System.Action<Engine.Scene.SceneObject?>;

namespace QUON.Common;

/// <summary>Hands out pooled model instances by key, with a limit on new instances per frame. Callbacks are compared by target and method.</summary>
public class SimpleModelResLoaderMgr : SingletonBase<SimpleModelResLoaderMgr>
{
    private const int KeptPerPool = 5;
    private const uint MaxCulledPerPass = 3;

    // Null for a key that the packages don't know.
    private readonly Dictionary<string, AssetRequest?> requests = [];
    private readonly Dictionary<string, SceneObjectPool> pools = [];
    private readonly Dictionary<string, int> referenceCounts = [];
    private readonly Dictionary<string, List<ModelCallback>> waiting = [];
    // The same callbacks, because searching the lists would take long when a game requests thousands of models at once.
    private readonly HashSet<(string Key, ModelCallback Callback)> waitingSet = [];
    private readonly List<string> uselessKeys = [];
    private readonly List<string> delayedKeys = [];
    private readonly List<string> dueKeys = [];
    private int instantiatedThisFrame;
    private int frame;
    private int unloadsBefore = VarnSystemImpl.ForcedUnloads;

    public SimpleModelResLoaderMgr() => UpdateHelper.instance.RegisterUpdateAction(DealDelayCommand);

    /// <summary>
    /// Requests an active instance. The callback runs on the main thread, with null on failure, and inside this call only for an empty key.
    /// Every request, served or not, must be ended with <see cref="DestroyModelInstance"/>.
    /// </summary>
    public void GetModelInstance(string? resKey, ModelCallback? instanceSucBack, ResourceType resourceType = ResourceType.ModelTemplate, bool aSync = true)
    {
        if (instanceSucBack is null)
            return;
        if (string.IsNullOrEmpty(resKey))
        {
            instanceSucBack(null);
            return;
        }

        // ForceUnloadAllAssets unloads models in use too, and an update may bring those that were unknown.
        if (unloadsBefore != VarnSystemImpl.ForcedUnloads)
        {
            unloadsBefore = VarnSystemImpl.ForcedUnloads;
            foreach (string key in requests.Keys.Where(key => requests[key] is null or { loadState: LoadState.Unload }).ToArray())
                Unload(key);
        }

        uselessKeys.Remove(resKey);
        AddRef(resKey);
        List<ModelCallback> callbacks = GetCallBackList(resKey, autoCreate: true)!;
        if (waitingSet.Add((resKey, instanceSucBack)))
            callbacks.Add(instanceSucBack);
        if (!requests.ContainsKey(resKey))
            StartLoad(resKey, resourceType, aSync);
        AddDelayCommand(resKey);
    }

    /// <summary>Ends a request: pools the instance, if there is one, withdraws the callback, if it is still waiting, and releases the key.</summary>
    public void DestroyModelInstance(string? resKey, SceneObject? sceneObj, ModelCallback? instanceSucBack)
    {
        if (instanceSucBack is null || string.IsNullOrEmpty(resKey))
            return;
        // What hangs on the model isn't destroyed with it.
        if (sceneObj != null)
            PooledModel.Reset(sceneObj);
        if (sceneObj != null && GetPool(resKey) is { } pool)
            pool.ReturnObjectToPool(sceneObj);
        else
            EngineObject.Destroy(sceneObj);

        if (waitingSet.Remove((resKey, instanceSucBack)))
            GetCallBackList(resKey)!.Remove(instanceSucBack);
        if (ReduceRef(resKey) == 0 && !uselessKeys.Contains(resKey))
            uselessKeys.Add(resKey);
    }

    /// <summary>Serves every key that was waiting for this request. The request's own key is only the latest caller's spelling.</summary>
    public void LoadCallBack(AssetRequest? ar)
    {
        if (ar is null)
            return;
        string[] keys = [.. requests.Where(load => load.Value == ar).Select(load => load.Key)];
        foreach (string key in keys)
            InvokeCallBack(key);
    }

    /// <summary>The per-frame delivery.</summary>
    public void DealDelayCommand()
    {
        dueKeys.AddRange(delayedKeys);
        delayedKeys.Clear();
        foreach (string key in dueKeys)
        {
            // LoadCallBack serves a key that is still loading.
            if (requests.TryGetValue(key, out AssetRequest? request) && request is not { isDone: false })
                InvokeCallBack(key);
        }

        dueKeys.Clear();
    }

    /// <summary>
    /// Serves the key's callbacks, the latest first, as far as the frame's limit allows. The rest, and those that are added meanwhile, follow in the next frame.
    /// </summary>
    public void InvokeCallBack(string resKey)
    {
        EnsurePool(resKey);
        if (GetCallBackList(resKey) is not { Count: > 0 } callbacks)
            return;
        if (frame != Time.Frame)
            (frame, instantiatedThisFrame) = (Time.Frame, 0);
        // A callback may withdraw others.
        for (int i = callbacks.Count - 1; i >= 0 && CanServe(resKey); i = Math.Min(i, callbacks.Count) - 1)
        {
            ModelCallback callback = callbacks[i];
            callbacks.RemoveAt(i);
            waitingSet.Remove((resKey, callback));
            Callbacks.Run(callback, TakeInstance(resKey));
        }

        if (callbacks.Count > 0)
            AddDelayCommand(resKey);
    }

    public void AddDelayCommand(string key)
    {
        if (!delayedKeys.Contains(key))
            delayedKeys.Add(key);
    }

    /// <summary>Creates the key's pool from its template; does nothing for a null template.</summary>
    public void CreatePool(string resKey, SceneObject? sceneObj)
    {
        if (sceneObj != null)
            pools[resKey] = ModelPools.Create(this, resKey, sceneObj, KeptPerPool, MaxCulledPerPass);
    }

    public SceneObjectPool? GetPool(string resKey) => pools.GetValueOrDefault(resKey);

    /// <summary>The live list of the key's waiting callbacks.</summary>
    public List<ModelCallback>? GetCallBackList(string resKey, bool autoCreate = false)
    {
        if (!waiting.TryGetValue(resKey, out List<ModelCallback>? callbacks) && autoCreate)
            callbacks = waiting[resKey] = [];
        return callbacks;
    }

    public int GetRef(string resKey) => referenceCounts.GetValueOrDefault(resKey);

    public int AddRef(string resKey) => referenceCounts[resKey] = GetRef(resKey) + 1;

    public int ReduceRef(string resKey)
    {
        if (GetRef(resKey) > 0)
            return --referenceCounts[resKey];
        Log.Error("pool refer count error " + resKey);
        return 0;
    }

    /// <summary>Unloads every key whose last reference has been released.</summary>
    public void ClearAllUseless()
    {
        for (int i = uselessKeys.Count - 1; i >= 0; i--)
            ClearUseless(uselessKeys[i]);
        uselessKeys.Clear();
    }

    /// <summary>Destroys the key's pool and releases its template, unless someone still needs them.</summary>
    public void ClearUseless(string resKey)
    {
        if (GetRef(resKey) > 0)
            return;
        uselessKeys.Remove(resKey);
        Unload(resKey);
    }

    private void Unload(string resKey)
    {
        if (pools.Remove(resKey, out SceneObjectPool? pool))
            ObjectPoolManager.instance.DestroyPool(pool);
        if (!requests.Remove(resKey, out AssetRequest? request) || request is null)
            return;
        // Another spelling of the key may still be waiting for the same callback.
        if (!requests.ContainsValue(request))
            request.RemoveCompleteCallBack(LoadCallBack);
        request.Release();
    }

    private void StartLoad(string key, ResourceType type, bool isAsync)
    {
        AssetRequest? request = requests[key] = isAsync ? AssetsManager.LoadAssetAsync(key, type) : AssetsManager.LoadAssetSync(key, type);
        if (request is { isDone: false })
            request.AddCompleteCallBack(LoadCallBack);
        else
            EnsurePool(key);
    }

    private void EnsurePool(string key)
    {
        if (!pools.ContainsKey(key) && requests.GetValueOrDefault(key) is { isDone: true, isError: false } request)
            CreatePool(key, request.asset as SceneObject);
    }

    /// <summary>False when a new instance would exceed the frame's limit.</summary>
    private bool CanServe(string key) => GetPool(key) is not { cacheCount: 0 } || instantiatedThisFrame < ActorAssembleMgr.s_frame_instant_cnt;

    /// <summary>Null for a key that failed to load.</summary>
    private SceneObject? TakeInstance(string key)
    {
        if (GetPool(key) is not { } pool)
            return null;
        if (PooledModel.Track(pool.GetFromCache()) is { } idle)
            return idle;
        instantiatedThisFrame++;
        return PooledModel.Track(pool.Instantiate());
    }
}
