using Engine.Application;
using Engine.Scene;
using QUON.Common;
using varn;

namespace QUON.Resource;

/// <summary>
/// Loads one kind of actor resource by key, keeps it as a template and pools its clones.
/// A key stays loaded until no assembler holds it and <see cref="ClearAllUseless"/> is called.
/// </summary>
public class ActorRes<T> : StageBehaviour, IActorRes where T : ActorRes<T>
{
    private const string EmptyKeyError = "的element对象为空!!";
    private const uint MaxCulledPerPass = 5;

    private static T? instance;

    private readonly Dictionary<string, EngineObject?> templates = [];
    private readonly Dictionary<string, SceneObjectPool> pools = [];
    // Null for a key that the packages don't know.
    private readonly Dictionary<string, AssetRequest?> requests = [];
    private readonly CommonCounter<string, ActorAssemble> holds = new();
    private readonly List<string> uselessKeys = [];

    static ActorRes() => App.Ended += static () => instance = null;

    public Transform tran => Transform;

    /// <summary>How many hidden clones each pool created from now on keeps.</summary>
    public int cacheMaxCount { get; set; } = 2;

    public static T GetInstance()
    {
        if (instance == null)
        {
            var holder = new SceneObject(typeof(T).Name);
            holder.KeepAcrossScenes();
            instance = holder.Add<T>();
        }

        return instance;
    }

    /// <summary>Whether the manager exists; never creates it.</summary>
    public static bool CheckInstance() => instance != null;

    public virtual EAssetType GetResType() => EAssetType.Asset_Num;

    /// <summary>
    /// Loads a key and holds it for <paramref name="assemble"/> until <see cref="RemoveElement"/> or until the assembler is cleared.
    /// <paramref name="fun"/> runs on the main thread, also when the load fails; for an empty or unknown key it runs at once, with null.
    /// </summary>
    public virtual void LoadRes(string? key, ActorAssemble? assemble, EActorType actorType, Action<AssetRequest?>? fun, int priority)
    {
        if (string.IsNullOrEmpty(key))
        {
            ReportNoRequest(fun);
            return;
        }

        uselessKeys.Remove(key);
        holds.AddValue(key, assemble, autoDelRepeat: false);
        assemble?.RecordHold(this, key);
        GetBatchFromObj(key, actorType, fun, priority);
    }

    /// <summary>Starts or joins the key's load without taking a hold. The manager owns the request. Null for an empty or unknown key.</summary>
    public AssetRequest? GetBatchFromObj(string? key, EActorType actorType, Action<AssetRequest?>? fun, int priority)
    {
        if (string.IsNullOrEmpty(key))
            return null;
        // ForceUnloadAllAssets unloads held resources too.
        if (requests.GetValueOrDefault(key) is { loadState: LoadState.Unload })
        {
            uselessKeys.Add(key);
            ClearUseless(key);
        }

        if (requests.GetValueOrDefault(key) is { } existing)
        {
            existing.AddCompleteCallBack(fun);
            AssetsManager.InvokeCompleteNoRation(existing);
            return existing;
        }

        // The callbacks are added only after the request is recorded, so that a synchronous load can store its template too.
        bool isSync = priority < 0;
        ResourceType type = ResourceTypeFor(actorType);
        AssetRequest? request = requests[key] = isSync ? AssetsManager.LoadAssetSync(key, type) : AssetsManager.LoadAssetAsync(key, type);
        if (request is null)
        {
            ReportNoRequest(fun);
        }
        else if (isSync && request.isDone)
        {
            OnActorResComplete(request);
            Callbacks.Run(fun, request);
        }
        else
        {
            request.AddCompleteCallBack(OnActorResComplete);
            request.AddCompleteCallBack(fun);
        }

        return request;
    }

    public virtual SceneObject? GetActorObj(string? key) => null;

    public virtual void OnActorResComplete(AssetRequest? resource)
    {
        if (resource is { isError: false })
            StoreTemplate(resource, resource.asset, rename: true);
    }

    /// <summary>The key's template, or an active clone that the caller returns with <see cref="AddCach"/>. Null when the key is not loaded.</summary>
    public virtual EngineObject? GetActorElement(string? key, bool isClone)
    {
        if (string.IsNullOrEmpty(key) || !templates.TryGetValue(key, out EngineObject? template) || template == null)
            return null;
        return isClone ? PooledModel.Track(GetPool(key)?.NextAvailableObject()) : template;
    }

    /// <summary>Stores the template of a key that is being loaded, unless it has one. A scene object also gets a pool.</summary>
    public void AddTemplete(string? key, EngineObject? asset)
    {
        if (string.IsNullOrEmpty(key) || requests.GetValueOrDefault(key) is null || !templates.TryAdd(key, asset))
            return;
        if (asset.OrNull() is SceneObject template)
            pools[key] = ModelPools.Create(this, key, template, cacheMaxCount, MaxCulledPerPass);
    }

    public SceneObjectPool? GetPool(string key) => pools.GetValueOrDefault(key);

    /// <summary>Returns a clone to the key's pool. When there is no pool the clone is destroyed and the result is false.</summary>
    public bool AddCach(string? key, SceneObject? obj)
    {
        if (obj == null)
            return false;
        if (string.IsNullOrEmpty(key))
        {
            Log.Error(obj.Name + EmptyKeyError);
        }
        else if (GetPool(key) is { } pool)
        {
            PooledModel.Reset(obj);
            pool.ReturnObjectToPool(obj);
            obj.Name = key;
            return true;
        }

        // What hangs on the clone isn't destroyed with it.
        PooledModel.Reset(obj);
        Destroy(obj);
        return false;
    }

    /// <summary>Releases one hold. A key without holds stays loaded until <see cref="ClearAllUseless"/>.</summary>
    public bool RemoveElement(string? key, ActorAssemble? assemble)
    {
        if (assemble is null || string.IsNullOrEmpty(key))
        {
            if (assemble?.GetSceneObj().OrNull() is { } holder)
                Log.Error(holder + EmptyKeyError);
            return false;
        }

        assemble.ForgetHold(this, key);
        DropHold(key, assemble);
        return true;
    }

    /// <summary>A new list of the keys that are held.</summary>
    public List<string> GetResTypes() => holds.GetAllTypes();

    /// <summary>The holders of a key, one entry per hold; null when there are none.</summary>
    public List<ActorAssemble>? GetTypeValue(string key) => holds.GetList(key);

    public CommonCounter<string, ActorAssemble> GetActiveCounter() => holds;

    public Dictionary<string, SceneObjectPool> GetPoolMap() => pools;

    public List<string> GetUselessList() => uselessKeys;

    /// <summary>Unloads every key whose last hold has been released.</summary>
    public void ClearAllUseless()
    {
        for (int i = uselessKeys.Count - 1; i >= 0; i--)
            ClearUseless(uselessKeys[i]);
        uselessKeys.Clear();
    }

    /// <summary>Destroys the key's hidden clones, and unloads the key if its last hold has been released.</summary>
    public void ClearUseless(string? key)
    {
        if (string.IsNullOrEmpty(key))
            return;
        GetPool(key)?.ClearAllCache();
        if (!uselessKeys.Remove(key))
            return;
        pools.Remove(key);
        templates.Remove(key);
        if (!requests.Remove(key, out AssetRequest? request) || request is null)
            return;
        // Another spelling of the key may still be waiting for the same callback.
        if (!requests.ContainsValue(request))
            request.RemoveCompleteCallBack(OnActorResComplete);
        request.Release();
    }

    bool IActorRes.IsRequestOf(string key, AssetRequest? request) => requests.TryGetValue(key, out AssetRequest? own) && own == request;

    void IActorRes.DropHold(string key, ActorAssemble assemble) => DropHold(key, assemble);

    protected override void OnCreated() => cacheMaxCount = 5;

    /// <summary>Stores an asset under every key for which this manager made or joined the request.</summary>
    protected void StoreTemplate(AssetRequest? request, EngineObject? asset, bool rename = false)
    {
        foreach (var (key, own) in requests)
        {
            if (own != request)
                continue;
            if (rename && asset != null)
                asset.Name = $"_t_{key}";
            AddTemplete(key, asset);
        }
    }

    private static void ReportNoRequest(Action<AssetRequest?>? fun)
    {
        try
        {
            fun?.Invoke(null);
        }
        catch (Exception e)
        {
            Log.Error(e.ToString());
        }
    }

    private void DropHold(string key, ActorAssemble assemble)
    {
        if (holds.RemoveValue(key, assemble) == 0 && !uselessKeys.Contains(key))
            uselessKeys.Add(key);
    }

    private ResourceType ResourceTypeFor(EActorType actorType) => (GetResType(), actorType) switch
    {
        (EAssetType.Asset_Bone, _) => ResourceType.Character_Bone,
        (EAssetType.Asset_Material, EActorType.Item_Type) => ResourceType.Item_Material,
        (EAssetType.Asset_Material, _) => ResourceType.Character_Material,
        (EAssetType.Asset_Mesh, EActorType.Item_Type) => ResourceType.Item_Mesh,
        (EAssetType.Asset_Mesh, _) => ResourceType.Character_Mesh,
        (EAssetType.Asset_Anim, _) => ResourceType.Character_Anim,
        (EAssetType.Asset_SceneObject, _) => ResourceType.ModelTemplate,
        _ => ResourceType.None,
    };
}
