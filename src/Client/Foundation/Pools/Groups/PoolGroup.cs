using Engine.Application;
using Engine.Scene;
using Engine.Ui;

namespace QUON.NewPool;

/// <summary>A named set of pools: one per type, and one per template.</summary>
public class PoolGroup(string groupName)
{
    public readonly string groupName = groupName;
    public bool logMessages;

    private readonly Dictionary<Type, AbstractObjectPool> typePools = [];
    // All pools. Culling runs game code, which may create and destroy pools.
    private readonly List<AbstractObjectPool> pools = [];
    private readonly List<TemplatePool> templatePools = [];
    private readonly Dictionary<string, Transform> templates = [];

    /// <summary>Registers the group with <see cref="PoolManager"/>, which then updates it every frame.</summary>
    public void OnStart()
    {
        if (logMessages)
            Log.Info($"PoolGroup {groupName}: Initializing..");
        PoolManager.instance.Add(this);
    }

    public void OnUpdate()
    {
        for (int i = 0; i < pools.Count; i++)
            Callbacks.Run(static pool => pool.OnUpdate(), pools[i]);
    }

    /// <summary>Unregisters the group and destroys its pools.</summary>
    public void OnDestruct()
    {
        if (logMessages)
            Log.Info($"PoolGroup {groupName}: Destroying...");
        PoolManager.instance.Remove(this);
        typePools.Clear();
        templatePools.Clear();
        AbstractObjectPool[] all = [.. pools];
        pools.Clear();
        foreach (AbstractObjectPool pool in all)
            Callbacks.Run(static pool => pool.SelfDestruct(), pool);
    }

    /// <summary>Adds a pool unless the type already has one. The pool is initialised either way.</summary>
    public void CreatePool<T>(ObjectPool<T> objectPool) where T : class
    {
        if (typePools.TryAdd(typeof(T), objectPool))
        {
            objectPool.poolGroup = this;
            pools.Add(objectPool);
        }

        objectPool.inspectorInstanceConstructor();
    }

    /// <summary>
    /// Adds a pool unless the template already has one. The pool is initialised either way.
    /// When templates share a name, spawning by name uses the first.
    /// </summary>
    public void CreatePool(TemplatePool templatePool)
    {
        SceneObject template = templatePool.templateGO!;
        if (FindPool(template) == null)
        {
            DropDeadPools();
            templates.TryAdd(template.Name, template.Transform);
            templatePool.poolGroup = this;
            templatePools.Add(templatePool);
            pools.Add(templatePool);
        }

        templatePool.inspectorInstanceConstructor();
    }

    public ObjectPool<T>? GetPool<T>() where T : class => (ObjectPool<T>?)GetPool(typeof(T));

    public AbstractObjectPool? GetPool(Type type) => typePools.GetValueOrDefault(type);

    public TemplatePool? GetPool(SceneObject template)
    {
        foreach (TemplatePool pool in templatePools)
        {
            if (pool.templateGO == null)
                Log.Error($"SpawnPool {groupName}: TemplatePool.templateGO is null");
            else if (pool.templateGO == template)
                return pool;
        }

        return null;
    }

    /// <summary>Spawns an instance, creating the type's pool if needed; null at the pool's limit. Return it with <see cref="Despawn{T}"/>.</summary>
    public T? Spawn<T>(params object?[]? args) where T : class
    {
        ObjectPool<T>? pool = GetPool<T>();
        if (pool == null)
            CreatePool(pool = new ObjectPool<T>());
        return pool.SpawnInstance(args);
    }

    public void Despawn<T>(T inst) where T : class => GetPool<T>()?.DespawnInstance(inst);

    public void ClearAllDespawn<T>() where T : class => GetPool<T>()?.ClearAllDespawn();

    public Transform? Spawn(Transform template) => Spawn(template, null);

    public Transform? Spawn(Transform template, Transform? parent) => Spawn(template, Vector3.Zero, Quaternion.Identity, parent);

    /// <inheritdoc cref="Spawn(Transform, Vector3, Quaternion, Transform?)"/>
    public Transform? Spawn(Transform template, Vector3 pos, Quaternion rot) => Spawn(template, pos, rot, null);

    /// <summary>
    /// Spawns a clone of the template, creating its pool if needed; null at the pool's limit. Return it with <see cref="Despawn(Transform)"/>.
    /// Position and rotation are only passed to the clone's "SetArg" methods, which must apply them.
    /// </summary>
    public Transform? Spawn(Transform template, Vector3 pos, Quaternion rot, Transform? parent)
    {
        TemplatePool pool = FindPool(template.SceneObject) ?? MakePool(template);
        Transform? instance = pool.SpawnInstance([pos, rot]);
        if (instance == null)
            return null;
        // A closed or opening panel has a scale of 0, which must not get into the clone's.
        Vector3 scale = instance.LocalScale;
        bool isUi = instance.SceneObject.Get<UiRectangle>() != null;
        // UI without a position of its own lies in its parent as the template does: the world's centre can be out of the canvas's sight.
        instance.SetParent(parent.OrNull() ?? pool.Root, keepWorld: !isUi || pos != default);
        instance.LocalScale = scale;
        // Behind its siblings, as a new clone: a list would otherwise show its rows in the order of their last use.
        if (isUi)
            instance.ChildIndex = int.MaxValue;
        // Its owner may prepare it, though an inactive parent has switched it off again.
        if (!instance.SceneObject.ActiveInTree)
            instance.SceneObject.BeginLife();
        return instance;
    }

    public Transform? Spawn(string templateName) => Spawn(templates[templateName]);

    public Transform? Spawn(string templateName, Transform? parent) => Spawn(templates[templateName], parent);

    public Transform? Spawn(string templateName, Vector3 pos, Quaternion rot) => Spawn(templates[templateName], pos, rot);

    public Transform? Spawn(string templateName, Vector3 pos, Quaternion rot, Transform? parent) => Spawn(templates[templateName], pos, rot, parent);

    /// <summary>Deactivates a spawned clone and returns it to its pool. It keeps its parent until the next spawn.</summary>
    public void Despawn(Transform instance)
    {
        foreach (TemplatePool pool in templatePools)
        {
            if (pool.IsSpawned(instance))
            {
                pool.DespawnInstance(instance);
                return;
            }

            if (pool.IsDespawned(instance))
            {
                Log.Error($"SpawnPool {groupName}: {instance.Name} has already been despawned. You cannot despawn something more than once!");
                return;
            }
        }

        // When the player quits, the pools go before the copies that a game returns to them.
        if (!App.IsQuitting)
            Log.Error($"SpawnPool {groupName}: {instance.Name} not found in SpawnPool");
    }

    public void Despawn(Transform instance, Transform? parent)
    {
        // UI keeps its place and scale within its parent, as at the next spawn.
        instance.SetParent(parent, keepWorld: instance.SceneObject.Get<UiRectangle>() == null);
        Despawn(instance);
    }

    /// <summary>Despawns all template clones.</summary>
    public void DespawnAll()
    {
        foreach (TemplatePool pool in templatePools.ToArray())
            pool.DespawnAll();
    }

    /// <summary>Does nothing: idle clones are culled automatically.</summary>
    public void ClearAllDespawnTemplate() { }

    private TemplatePool? FindPool(SceneObject template)
    {
        foreach (TemplatePool pool in templatePools)
        {
            if (pool.templateGO == template)
                return pool;
        }

        return null;
    }

    private TemplatePool MakePool(Transform template)
    {
        var pool = new TemplatePool { template = template };
        CreatePool(pool);
        return pool;
    }

    /// <summary>Forgets the pools whose template has gone, once no clone is in use. Their lists would keep closed screens in memory.</summary>
    private void DropDeadPools()
    {
        for (int i = templatePools.Count - 1; i >= 0; i--)
        {
            TemplatePool pool = templatePools[i];
            if (pool.templateGO != null || pool.IsInUse)
                continue;
            pool.ClearAllDespawn();
            templatePools.RemoveAt(i);
            pools.Remove(pool);
        }

        foreach ((string name, Transform template) in templates)
        {
            if (template == null)
                templates.Remove(name);
        }
    }
}
