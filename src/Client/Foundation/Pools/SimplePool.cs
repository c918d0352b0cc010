using Engine.Application;

namespace QUON.Common;

/// <summary>Thread-safe pools of plain objects, one per type.</summary>
public class SimplePool : SingletonBase<SimplePool>
{
    public const int DEFAULT_POOL_SIZE = 32;

    // Lock order: this dictionary first, then an individual pool.
    private readonly Dictionary<Type, PoolBase> pools = [];

    /// <summary>Rents the object that has been idle longest, or a new one. Return it with <see cref="Recycle{T}"/>.</summary>
    public static T Rent<T>() where T : class, new() => GetInstance().Get<T>()!.Create();

    /// <summary>Resets the object and pools it, unless the pool is full.</summary>
    public static void Recycle<T>(T? t) where T : class, new() => GetInstance().Get<T>()!.Recycle(t);

    /// <summary>Sets a type's factory, reset function and capacity. Ignored once the type has a pool.</summary>
    public void Register<T>(Func<T>? createFunction, Action<T>? resetFunction, int poolCapacity = DEFAULT_POOL_SIZE, bool clearWhenChangeScene = true)
        where T : class, new()
    {
        lock (pools)
        {
            if (!pools.ContainsKey(typeof(T)))
                pools.Add(typeof(T), new Pool<T>(createFunction, resetFunction, poolCapacity, clearWhenChangeScene));
        }
    }

    public void DeletePool<T>()
    {
        lock (pools)
            pools.Remove(typeof(T));
    }

    /// <summary>Empties the pools that are set to clear on a scene change.</summary>
    public void OnChangeScene()
    {
        lock (pools)
        {
            foreach (PoolBase pool in pools.Values)
            {
                if (pool.mClearWhenChangeScene)
                    pool.Clear();
            }
        }
    }

    /// <summary>Empties all pools; they keep their settings.</summary>
    public void ClearAll()
    {
        lock (pools)
        {
            foreach (PoolBase pool in pools.Values)
                pool.Clear();
        }
    }

    private Pool<T>? Get<T>() where T : class, new()
    {
        PoolBase? pool;
        lock (pools)
        {
            if (!pools.TryGetValue(typeof(T), out pool))
                pools.Add(typeof(T), pool = new Pool<T>(null, null, DEFAULT_POOL_SIZE, clearWhenChangeScene: true));
        }

        if (pool is Pool<T> found)
            return found;
        Log.Error("SimplePool type error: " + typeof(Pool<T>).FullName);
        return null;
    }

    public class PoolBase
    {
        public bool mClearWhenChangeScene = true;

        public virtual void Clear() { }
    }

    public class Pool<T> : PoolBase where T : class, new()
    {
        private readonly Func<T>? create;
        private readonly Action<T>? reset;
        private readonly int capacity;
        private readonly Queue<T> idle = new();

        public Pool(Func<T>? createFunction, Action<T>? resetFunction, int poolCapacity, bool clearWhenChangeScene)
        {
            create = createFunction;
            reset = resetFunction;
            capacity = Math.Max(1, poolCapacity);
            mClearWhenChangeScene = clearWhenChangeScene;
        }

        public T Create()
        {
            lock (idle)
            {
                if (idle.TryDequeue(out T? recycled))
                    return recycled;
            }

            return create != null ? create() : new T();
        }

        public void Recycle(T? t)
        {
            if (t == null)
                return;
            // Outside the lock, since it may use the pools.
            reset?.Invoke(t);
            lock (idle)
            {
                if (idle.Count < capacity)
                    idle.Enqueue(t);
            }
        }

        public override void Clear()
        {
            lock (idle)
                idle.Clear();
        }
    }
}
