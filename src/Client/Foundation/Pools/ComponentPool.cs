using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Pools components by type, each on its own scene object.</summary>
public class ComponentPool : Singleton<ComponentPool>
{
    private const int DEFAULT_POOL_SIZE = 40;

    private readonly Dictionary<Type, ComponentCache> cachesByType = [];
    private readonly List<ComponentCache> caches = [];
    private readonly List<Component> found = [];

    /// <summary>Rents a component on an inactive object. The caller places and activates it, and returns it with <see cref="AddToCache"/>.</summary>
    public T? GetStageBehaviour<T>() where T : Component
    {
        if (!cachesByType.TryGetValue(typeof(T), out ComponentCache? cache))
            cache = CreatePool(typeof(T))!;
        return cache.GetStageBehaviour() as T;
    }

    /// <summary>Returns a component to the pool. Does nothing when its type was never rented.</summary>
    public void AddToCache(Component? instance)
    {
        if (instance == null)
            return;
        if (!cachesByType.TryGetValue(instance.GetType(), out ComponentCache? cache))
            cache = CreatePool(instance.GetType())!;
        if (cache.HasRoot)
            cache.DoAdd(instance);
    }

    /// <summary>
    /// Returns a component, or destroys its object when the pool doesn't take it, as after <see cref="Clear"/>, or when the game has added components or
    /// children, which would go on with the next owner.
    /// </summary>
    internal void Return(Component instance)
    {
        instance.SceneObject.GetAllBelow(found, inactive: true);
        // The component itself and its transform.
        if (found.Count == 2)
            AddToCache(instance);
        if (instance == null || IsCached(instance))
            return;
        instance.SceneObject.Recycle();
        EngineObject.Destroy(instance.SceneObject);
    }

    /// <summary>Sets how many components of a type are kept and how fast the surplus is culled. Ignored once the type has a pool.</summary>
    public void Register(Type? cpType, int poolSize = DEFAULT_POOL_SIZE, float cullDelay = 0.1f, uint cullMaxPerPass = 3) =>
        CreatePool(cpType, poolSize, cullDelay, cullMaxPerPass);

    public void ClearPool<T>()
    {
        if (!cachesByType.Remove(typeof(T), out ComponentCache? cache))
            return;
        cache.Clear();
        caches.Remove(cache);
    }

    public override void OnUpdate(float deltaTime)
    {
        float now = Time.Now;
        for (int i = 0; i < caches.Count; i++)
        {
            if (caches[i].cullingActive)
                caches[i].CullingUpdate(now);
        }
    }

    public override void Clear()
    {
        base.Clear();
        foreach (ComponentCache cache in caches)
            cache.Clear();
        caches.Clear();
        cachesByType.Clear();
    }

    internal bool IsCached(Component instance) => cachesByType.GetValueOrDefault(instance.GetType())?.Contains(instance) == true;

    private ComponentCache? CreatePool(Type? cpType, int poolSize = DEFAULT_POOL_SIZE, float cullDelay = 0.01f, uint cullMaxPerPass = 5)
    {
        if (cpType == null || cachesByType.ContainsKey(cpType))
            return null;
        var cache = new ComponentCache(cpType, poolSize, cullDelay, cullMaxPerPass);
        cachesByType.Add(cpType, cache);
        caches.Add(cache);
        return cache;
    }
}
