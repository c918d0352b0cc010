using Engine.Application;
using Engine.Scene;

namespace QUON.NewPool;

/// <summary>Tracks the spawned and idle instances of one type. Subclasses define how to create, activate and destroy one.</summary>
public class ObjectPool<T> : AbstractObjectPool where T : class
{
    private readonly List<T> spawned = [];
    private readonly List<T> despawned = [];
    private int nextIndex;
    private bool triggerAutoClear;
    private float lastClearTime;

    public ObjectPool() => name = "[ObjectPool]" + typeof(T).FullName;

    /// <summary>A counter that starts at 1 and increases on every read.</summary>
    public int index => ++nextIndex;

    public int totalCount => spawned.Count + despawned.Count;

    public Type type => typeof(T);

    public bool IsImplementIPoolItem { get; } = typeof(T).IsAssignableTo(typeof(IPoolItem));

    public override string ToString() => $"[{name}: spawned={spawned.Count}, despawned={despawned.Count}, totalCount={totalCount}]";

    /// <summary>Initialises the pool; called by the group's CreatePool.</summary>
    public new virtual void inspectorInstanceConstructor() { }

    /// <summary>Returns the instance that has been idle longest, or a new one; null at the instance limit.</summary>
    public T? SpawnInstance(object?[]? args)
    {
        // Destroyed with their parent, or with the last scene.
        spawned.RemoveAll(static instance => !EngineObject.IsAlive(instance));
        despawned.RemoveAll(static instance => !EngineObject.IsAlive(instance));
        if (limitInstances && limitFIFO && spawned.Count > 0 && spawned.Count >= limitAmount)
        {
            if (logMessages)
                Log.Info($"[对象池] {name} : 限制数量达到上限! FIFO=True. 将第一个被使用对象设置为闲置状态 {spawned[0]}...");
            DespawnInstance(spawned[0]);
        }

        T? instance = despawned.Count > 0 ? Reuse(args) : SpawnNew(args);
        if (instance != null)
            ItemSetActive(instance, true);
        return instance;
    }

    /// <summary>Returns an instance to the pool; false when it is already idle.</summary>
    public bool DespawnInstance(T xform) => DespawnInstance(xform, sendEventMessage: false);

    /// <summary>Returns an instance to the pool; false when it is already idle. <paramref name="sendEventMessage"/> is ignored.</summary>
    public bool DespawnInstance(T xform, bool sendEventMessage)
    {
        if (despawned.Contains(xform))
        {
            if (logMessages)
                Log.Warning($"[对象池] {name} : 设置闲置对象时,对象已经在闲置列表 {xform}");
            return false;
        }

        if (logMessages)
            Log.Info($"[对象池] {name} : 设置闲置对象 {xform}");
        spawned.Remove(xform);
        despawned.Add(xform);
        ItemSetActive(xform, false);
        if (!triggerAutoClear && autoDestroy && totalCount > holdNum)
        {
            triggerAutoClear = true;
            lastClearTime = Time.Real;
        }

        return true;
    }

    /// <summary>Destroys a batch of idle instances while the total exceeds <see cref="AbstractObjectPool.holdNum"/>.</summary>
    public override void OnUpdate()
    {
        if (!triggerAutoClear || Time.Real - lastClearTime < autoDestorySpan || despawned.Count == 0 || totalCount <= holdNum)
            return;
        for (int i = 0; i < destoryNumPerFrame; i++)
        {
            if (totalCount <= holdNum)
            {
                triggerAutoClear = false;
                return;
            }

            if (despawned.Count == 0)
            {
                if (logMessages)
                    Log.Info($"[对象池] {name} : 等待闲置对象，目前闲置对象数量为0。 等待{autoDestorySpan}秒再次次检测");
                triggerAutoClear = false;
                return;
            }

            T oldest = despawned[0];
            despawned.RemoveAt(0);
            ItemDestruct(oldest);
            if (logMessages)
                Log.Info($"[对象池] {name} : 清理数量至{holdNum}个,Active实例数量{spawned.Count},Deactive实例数量{despawned.Count},目前实例对象数量{totalCount}个");
        }
    }

    public override void SelfDestruct()
    {
        ClearAllDespawn();
        DestructAll(spawned);
    }

    /// <summary>Destroys all idle instances.</summary>
    public virtual void ClearAllDespawn() => DestructAll(despawned);

    /// <summary>Appends a number to the instance's name. The pool never calls this itself.</summary>
    public virtual void nameInstance(T instance)
    {
        if (IsImplementIPoolItem)
            ((IPoolItem)instance).PName += Number(totalCount + 1);
    }

    internal bool IsSpawned(T instance) => spawned.Contains(instance);

    internal bool IsDespawned(T instance) => despawned.Contains(instance);

    internal bool IsInUse => spawned.Exists(EngineObject.IsAlive);

    internal void DespawnAll()
    {
        foreach (T instance in spawned.ToArray())
            DespawnInstance(instance);
    }

    protected virtual void ItemDestruct(T instance)
    {
        if (IsImplementIPoolItem)
            ((IPoolItem)instance).PDestruct();
    }

    protected virtual void ItemSetActive(T instance, bool value)
    {
        if (IsImplementIPoolItem)
            ((IPoolItem)instance).PSetActive(value);
    }

    /// <summary>Passes the spawn arguments to a new or reused instance.</summary>
    protected virtual void ItemSetArg(T instance, object?[]? args)
    {
        if (IsImplementIPoolItem)
            ((IPoolItem)instance).PSetArg(args);
    }

    protected virtual T Instantiate(object?[]? arg)
    {
        T instance = Activator.CreateInstance<T>();
        ItemSetArg(instance, arg);
        return instance;
    }

    private protected static string Number(int number) => number.ToString("#000");

    private T Reuse(object?[]? args)
    {
        T instance = despawned[0];
        despawned.RemoveAt(0);
        spawned.Add(instance);
        if (logMessages)
            Log.Info($"[对象池] {name} : 从闲置列表取出了一个对象 '{instance}'.");
        ItemSetArg(instance, args);
        return instance;
    }

    private T? SpawnNew(object?[]? arg)
    {
        if (limitInstances && totalCount >= limitAmount)
        {
            if (logMessages)
                Log.Info($"[对象池] {name} : 实例对象数量达到上限，不能创建新实例。(Returning null)");
            return null;
        }

        T instance = Instantiate(arg);
        spawned.Add(instance);
        if (logMessages)
            Log.Info($"[对象池] {name} : 创建了一个新对象{instance}");
        return instance;
    }

    private void DestructAll(List<T> instances)
    {
        for (int i = instances.Count - 1; i >= 0; i--)
            ItemDestruct(instances[i]);
        instances.Clear();
    }
}
