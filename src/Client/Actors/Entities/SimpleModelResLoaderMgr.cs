using System.Runtime.InteropServices;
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
    private readonly List<string> uselessKeys = [];
    private readonly List<string> delayedKeys = [];
    private readonly List<string> dueKeys = [];
    // The callbacks being served. Deliveries nest when a callback completes another load.
    private readonly Stack<(string Key, List<ModelCallback> Callbacks)> deliveries = [];
    private readonly Stack<List<ModelCallback>> freeLists = [];
    // Every callback that is waiting or being served. The lists may hold thousands, so they aren't searched for a callback that isn't here.
    private readonly Dictionary<(string Key, ModelCallback Callback), OpenRequest> open = [];
    private int instantiatedThisFrame;
    private int frame;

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

        uselessKeys.Remove(resKey);
        AddRef(resKey);
        List<ModelCallback> callbacks = GetCallBackList(resKey, autoCreate: true)!;
        int count = open.GetValueOrDefault((resKey, instanceSucBack)).Count;
        if (count == 0 || !callbacks.Contains(instanceSucBack))
        {
            callbacks.Add(instanceSucBack);
            count++;
        }

        open[(resKey, instanceSucBack)] = new OpenRequest(count, Time.Frame);

        if (!requests.ContainsKey(resKey))
            StartLoad(resKey, resourceType, aSync);
        AddDelayCommand(resKey);
    }

    /// <summary>Ends a request: pools the instance, if there is one, withdraws the callback, if it is still waiting, and releases the key.</summary>
    public void DestroyModelInstance(string? resKey, SceneObject? sceneObj, ModelCallback? instanceSucBack)
    {
        if (instanceSucBack is null || string.IsNullOrEmpty(resKey))
            return;
        if (sceneObj != null && GetPool(resKey) is { } pool)
        {
            PooledModel.Reset(sceneObj);
            pool.ReturnObjectToPool(sceneObj);
        }
        else
        {
            EngineObject.Destroy(sceneObj);
        }

        if (open.ContainsKey((resKey, instanceSucBack)))
        {
            Withdraw(resKey, GetCallBackList(resKey), instanceSucBack);
            foreach (var (key, callbacks) in deliveries)
            {
                if (key == resKey)
                    Withdraw(key, callbacks, instanceSucBack);
            }
        }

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

    /// <summary>The per-frame delivery: serves what was requested in earlier frames.</summary>
    public void DealDelayCommand()
    {
        dueKeys.AddRange(delayedKeys);
        delayedKeys.Clear();
        foreach (string key in dueKeys)
        {
            if (!requests.TryGetValue(key, out AssetRequest? request))
                continue;
            // A running load is polled too: its request drops LoadCallBack when an earlier callback throws.
            if (request is { isDone: false })
                AddDelayCommand(key);
            else
                Deliver(key, includeThisFrame: false);
        }

        dueKeys.Clear();
    }

    /// <summary>Serves the key's callbacks, the latest first, as far as the frame's limit allows. The rest follow in the next frame.</summary>
    public void InvokeCallBack(string resKey) => Deliver(resKey, includeThisFrame: true);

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

    private void FollowFrame()
    {
        if (frame == Time.Frame)
            return;
        frame = Time.Frame;
        instantiatedThisFrame = 0;
    }

    private void Deliver(string key, bool includeThisFrame)
    {
        EnsurePool(key);
        if (GetCallBackList(key) is not { Count: > 0 } callbacks)
            return;
        FollowFrame();
        // Hooks that run before UpdateHelper have added to the end of the list in this very frame.
        int dueCount = callbacks.Count;
        while (!includeThisFrame && dueCount > 0 && open.GetValueOrDefault((key, callbacks[dueCount - 1])).Frame == Time.Frame)
            dueCount--;

        List<ModelCallback> due = freeLists.TryPop(out List<ModelCallback>? free) ? free : [];
        due.AddRange(CollectionsMarshal.AsSpan(callbacks)[..dueCount]);
        callbacks.RemoveRange(0, dueCount);
        deliveries.Push((key, due));
        Serve(key, due);
        deliveries.Pop();

        callbacks.InsertRange(0, due);
        if (callbacks.Count > 0)
            AddDelayCommand(key);
        due.Clear();
        freeLists.Push(due);
    }

    private void Serve(string key, List<ModelCallback> due)
    {
        while (due.Count > 0 && TryTakeInstance(key, out SceneObject? instance))
        {
            ModelCallback callback = due[^1];
            due.RemoveAt(due.Count - 1);
            Close(key, callback);
            Callbacks.Run(callback, instance);
        }
    }

    private void Withdraw(string key, List<ModelCallback>? callbacks, ModelCallback callback)
    {
        if (callbacks?.Remove(callback) == true)
            Close(key, callback);
    }

    private void Close(string key, ModelCallback callback)
    {
        OpenRequest request = open.GetValueOrDefault((key, callback));
        if (request.Count > 1)
            open[(key, callback)] = request with { Count = request.Count - 1 };
        else
            open.Remove((key, callback));
    }

    /// <summary>False when the frame's limit is reached. A key that failed to load yields true and null.</summary>
    private bool TryTakeInstance(string key, out SceneObject? instance)
    {
        SceneObjectPool? pool = GetPool(key);
        instance = pool?.GetFromCache();
        if (pool is null || instance != null)
            return true;
        if (instantiatedThisFrame >= ActorAssembleMgr.s_frame_instant_cnt)
            return false;
        instantiatedThisFrame++;
        instance = PooledModel.Track(pool.Instantiate());
        return true;
    }

    /// <summary>
    /// The frame of a callback's last request, and how often the lists hold it: twice if it was requested again while the first request was being served.
    /// </summary>
    private readonly record struct OpenRequest(int Count, int Frame);
}
