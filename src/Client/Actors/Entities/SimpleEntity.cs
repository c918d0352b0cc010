using System.Globalization;
using Engine.Application;
using Engine.Scene;
using QUON.Resource;

namespace QUON.Common;

/// <summary>
/// A lightweight, pooled stand-in for one whole model. Create it with <see cref="Create"/> and end it with <see cref="Destroy"/>;
/// the game code must have set <see cref="Bridge_AOT.RemoveActorFxFunc"/> by then.
/// </summary>
public partial class SimpleEntity : IModelCommonBase
{
    private const float DegreesToRadians = 0.017453292f;

    private static readonly Dictionary<int, SimpleEntity> entities = [];
    private static Transform? defaultParent;
    private static int lastId = -1;

    public int EntityId;

    private readonly CharacterAnimator animator = new();
    private SceneObject? model;
    private string? modelKey;
    private string? pendingKey;
    private bool isLoading;
    private bool keepsModelPose;
    private bool isVisible = true;
    private Transform? parent;
    private Action<SimpleEntity>? onLoaded;
    private Action<SimpleEntity>? returnToPool;

    static SimpleEntity() => App.Ended += static () =>
    {
        entities.Clear();
        defaultParent = null;
        lastId = -1;
    };

    public SimpleEntity() => attachments = new AttachmentList(this);

    public bool IsVisible
    {
        get => isVisible;
        set
        {
            if (value != isVisible)
                SetVisible(value);
        }
    }

    private static SimpleModelResLoaderMgr Loader => SimpleModelResLoaderMgr.GetInstance();

    /// <summary>Creates an entity and requests its model. The caller ends it with <see cref="Destroy"/>.</summary>
    /// <param name="resName">The model's key. Without one the callback runs inside this call.</param>
    /// <param name="pos">The world position.</param>
    /// <param name="angle">The facing in degrees: 0 is +z, 90 is +x.</param>
    /// <param name="parent">The model's parent; null for <see cref="GetDefaultParent"/>.</param>
    /// <param name="LoadCallBack">Runs on the main thread when the load has ended; after a failure <see cref="IsReady"/> is false.</param>
    /// <param name="aSync">False loads the template inside this call. The model still arrives later.</param>
    /// <param name="resType">The kind of resource that the key names.</param>
    /// <param name="useTrasInfo">Keeps the template's own world pose instead of applying position and angle.</param>
    public static SimpleEntity Create(
        string? resName, Vector3 pos, float angle = 0, Transform? parent = null, Action<SimpleEntity>? LoadCallBack = null,
        bool aSync = true, ResourceType resType = ResourceType.ModelTemplate, bool useTrasInfo = false) =>
        Create<SimpleEntity>(resName, pos, angle, parent, LoadCallBack, aSync, resType, useTrasInfo);

    /// <inheritdoc cref="Create"/>
    public static T Create<T>(
        string? resName, Vector3 pos, float angle = 0, Transform? parent = null, Action<SimpleEntity>? LoadCallBack = null,
        bool aSync = true, ResourceType resType = ResourceType.ModelTemplate, bool useTrasInfo = false) where T : SimpleEntity, new()
    {
        T entity = SimplePool.Rent<T>();
        entity.returnToPool = static used => SimplePool.Recycle((T)used);
        entity.onLoaded = LoadCallBack;
        entity.position = pos;
        entity.parent = parent;
        entity.facing = MathGUtils.RadianToVector3(angle * DegreesToRadians);
        entity.EntityId = GenerateUniqueID();
        entity.keepsModelPose = useTrasInfo;
        entities[entity.EntityId] = entity;
        if (string.IsNullOrEmpty(resName))
            Callbacks.RunOnce(ref entity.onLoaded, entity);
        else
            entity.Load(resName.ToLowerInvariant(), resType, aSync);
        return entity;
    }

    /// <inheritdoc cref="DestroyDirect"/>
    public static void Destroy(SimpleEntity? entity, bool isDestroy = false) => DestroyDirect(entity, isDestroy);

    /// <summary>Pools the entity; the caller must drop its reference. With <paramref name="isDestroy"/> the model is destroyed instead of pooled.</summary>
    public static void DestroyDirect(SimpleEntity? entity, bool isDestroy = false)
    {
        if (entity is null || !entities.Remove(entity.EntityId))
            return;
        entity.Clear(destroyModel: isDestroy);
        entity.returnToPool?.Invoke(entity);
    }

    public static void DestroyByRef(ref SimpleEntity? entity, bool isDestroy = false)
    {
        DestroyDirect(entity, isDestroy);
        entity = null;
    }

    /// <summary>Destroys every entity of the list and empties it.</summary>
    public static void DestroyByList(List<SimpleEntity>? list, bool isDestroy = false)
    {
        for (int i = 0; i < list?.Count; i++)
            DestroyDirect(list[i], isDestroy);
        list?.Clear();
    }

    /// <summary>Null once the entity has been destroyed.</summary>
    public static SimpleEntity? GetEntityById(int id) => entities.GetValueOrDefault(id);

    /// <summary>Ids are negative and count down from -2.</summary>
    public static int GenerateUniqueID() => lastId = lastId == int.MinValue ? -1 : lastId - 1;

    /// <summary>"SimpleEntityRoot", created on first use and kept across scenes.</summary>
    public static Transform GetDefaultParent() => RootUtility.Root(ref defaultParent, "SimpleEntityRoot");

    /// <summary>The model's key in lower case.</summary>
    public string? GetResName() => modelKey;

    /// <summary>The model, which is pooled: scripts that you add to it stay for the next entity. Put them on a parent of your own instead.</summary>
    public SceneObject? GetSceneObj() => model;

    public virtual Transform? GetTran() => ModelTransform;

    public Transform GetParent() => parent.OrNull() ?? GetDefaultParent();

    public bool IsReady() => !isLoading && model != null;

    public void SetVisible(bool isVisible)
    {
        ObjectCommon.SetActive(model, isVisible);
        this.isVisible = isVisible;
    }

    /// <summary>
    /// Replaces the model. The current one stays until the new one arrives, and for good if that fails; effects and attachments go with it.
    /// The callback replaces any earlier one.
    /// </summary>
    public void ChangeModel(string? resName, Action<SimpleEntity>? loadCallBack = null, bool aSync = true, ResourceType resType = ResourceType.ModelTemplate)
    {
        if (string.IsNullOrEmpty(resName))
            return;
        string key = resName.ToLowerInvariant();
        onLoaded = loadCallBack;
        CancelChange();
        if (key == modelKey)
        {
            if (!isLoading)
                Callbacks.RunOnce(ref onLoaded, this);
        }
        else if (IsReady())
        {
            pendingKey = key;
            Loader.GetModelInstance(key, LoadChangeResCallBack, resType, aSync);
        }
        else
        {
            ClearModel();
            Load(key, resType, aSync);
        }
    }

    /// <summary>Removes effects and attachments and returns the model to its pool, or withdraws the request for it.</summary>
    public void ClearModel() => ClearModel(destroyModel: false);

    /// <summary>Clears the model and resets the settings, ready for the next owner.</summary>
    public void Clear() => Clear(destroyModel: false);

    /// <summary>A hook that the game code calls on its subclasses.</summary>
    public virtual void OnEnterHomeScene(long cityId) { }

    /// <inheritdoc cref="OnEnterHomeScene"/>
    public virtual void OnLeaveHomeScene(long cityId) { }

    /// <summary>Runs when a model has arrived, before the load callback; not when it replaces another.</summary>
    public virtual void loadComplete() { }

    private void Load(string key, ResourceType type, bool isAsync)
    {
        modelKey = key;
        isLoading = true;
        Loader.GetModelInstance(key, LoadCallBack, type, isAsync);
    }

    private void LoadCallBack(SceneObject? sceneObj)
    {
        isLoading = false;
        if (sceneObj != null)
        {
            TakeModel(sceneObj, keepsModelPose ? null : (position, facing));
            loadComplete();
        }

        Callbacks.RunOnce(ref onLoaded, this);
    }

    private void LoadChangeResCallBack(SceneObject? sceneObj)
    {
        if (sceneObj == null)
        {
            Log.Error($"Load change model {pendingKey} failed!");
            CancelChange();
        }
        else
        {
            (Vector3, Vector3) pose = (GetPosition(), GetForward());
            ClearModel();
            modelKey = pendingKey;
            pendingKey = null;
            TakeModel(sceneObj, pose);
        }

        Callbacks.RunOnce(ref onLoaded, this);
    }

    /// <summary>Without a pose the model keeps its own.</summary>
    private void TakeModel(SceneObject newModel, (Vector3 Position, Vector3 Forward)? pose)
    {
        model = newModel;
        model.Name = EntityId.ToString(CultureInfo.InvariantCulture);
        model.Transform.SetParent(GetParent(), keepWorld: pose is null);
        if (pose is var (newPosition, newForward))
        {
            SetPosition(newPosition);
            SetForward(newForward);
        }

        model.Transform.LocalScale = scale;
        SetVisible(isVisible);
        boneInfo = model.Get<CharacterBoneInfo>();
        animator.InitAnimator(model);
        attachments.BindAll();
    }

    private void CancelChange()
    {
        if (pendingKey is not null)
            Loader.DestroyModelInstance(pendingKey, null, LoadChangeResCallBack);
        pendingKey = null;
    }

    private void ClearModel(bool destroyModel)
    {
        Callbacks.Run(static entity => Bridge_AOT.RemoveActorFx(entity), this);
        RevertLayer();
        UnAttachAll();
        // Only now, or the pooled effects and actors on its bones would be destroyed with it.
        if (destroyModel)
            EngineObject.DestroyNow(model);
        if (modelKey is not null)
            Loader.DestroyModelInstance(modelKey, model, LoadCallBack);
        boneInfo = null;
        animator.Clear();
        model = null;
        modelKey = null;
        renderers = null;
        isLoading = false;
    }

    private void Clear(bool destroyModel)
    {
        StopFallbackAnimation();
        CancelChange();
        ClearModel(destroyModel);
        scale = Vector3.One;
        parent = null;
        onLoaded = null;
        usesLocalSpace = false;
        isVisible = true;
        GetBoneInfoFunc = null;
    }
}
