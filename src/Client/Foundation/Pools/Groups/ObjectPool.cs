using Engine.Application;
using Engine.Scene;

namespace QUON.NewPool;

/// <summary>Tracks the spawned and idle instances of one type. Subclasses define how to create, activate and destroy one.</summary>
public class ObjectPool<T> : AbstractObjectPool where T : class
{
    private readonly List<T> spawned = [];
    private readonly List<T> despawned = [];
    // Being deactivated: their hooks may spawn and despawn others.
    private readonly List<T> returning = [];
    private int nextIndex;
    private bool triggerAutoClear;
    private float lastClearTime;

    public ObjectPool() => name = "[ObjectPool]" + typeof(T).FullName;

    /// <summary>A counter that starts at 1 and increases on every read.</summary>
    public int index => ++nextIndex;

    public int totalCount => spawned.Count + returning.Count + despawned.Count;

    public Type type => typeof(T);

    public bool IsImplementIPoolItem { get; } = typeof(T).IsAssignableTo(typeof(IPoolItem));

    public override string ToString() => $"[{name}: spawned={spawned.Count}, despawned={despawned.Count}, totalCount={totalCount}]";

    /// <summary>Initialises the pool; called by the group's CreatePool.</summary>
    public new virtual void inspectorInstanceConstructor() { }

    /// <summary>Returns the instance that has been idle longest, or a new one. Null at the instance limit, or when it has returned itself at once.</summary>
    public T? SpawnInstance(object?[]? args)
    {
        if (limitInstances && limitFIFO && spawned.Count > 0 && spawned.Count >= limitAmount)
        {
            if (logMessages)
                Log.Info($"[对象池] {name} : 限制数量达到上限! FIFO=True. 将第一个被使用对象设置为闲置状态 {spawned[0]}...");
            DespawnInstance(spawned[0]);
        }

        T? instance = Reuse(args) ?? SpawnNew(args);
        if (instance == null)
            return null;
        SetActive(instance, true);
        // Its own hooks may have returned it, or the pool may be gone.
        return IsSpawned(instance) ? instance : null;
    }

    /// <summary>Returns an instance to the pool; false when it is already idle.</summary>
    public bool DespawnInstance(T xform) => DespawnInstance(xform, sendEventMessage: false);

    /// <summary>Returns an instance to the pool; false when it is already idle. <paramref name="sendEventMessage"/> is ignored.</summary>
    public bool DespawnInstance(T xform, bool sendEventMessage)
    {
        if (IsDespawned(xform))
        {
            if (logMessages)
                Log.Warning($"[对象池] {name} : 设置闲置对象时,对象已经在闲置列表 {xform}");
            return false;
        }

        if (logMessages)
            Log.Info($"[对象池] {name} : 设置闲置对象 {xform}");
        spawned.Remove(xform);
        returning.Add(xform);
        SetActive(xform, false);
        bool isUsable = ItemRecycle(xform);
        returning.Remove(xform);
        if (isUsable)
            despawned.Add(xform);
        else
            Destruct(xform);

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
            Destruct(oldest);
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

    internal bool IsSpawned(T instance) => spawned.Count > 0 && ReferenceEquals(spawned[^1], instance) || spawned.Contains(instance);

    internal bool HasLiveInstance => spawned.Exists(IsLive) || returning.Exists(IsLive) || despawned.Exists(IsLive);

    internal bool IsDespawned(T instance) => despawned.Contains(instance) || returning.Contains(instance);

    /// <summary>Makes a deactivated instance like new. False when it can't be used again.</summary>
    private protected virtual bool ItemRecycle(T instance) => true;

    /// <summary>Called for an idle instance before it gets its arguments.</summary>
    private protected virtual void ItemReuse(T instance) { }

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
        PassArguments(instance, arg);
        return instance;
    }

    // The hooks are game code, so an exception is only logged and the pool finishes its work.
    private protected void PassArguments(T instance, object?[]? args) =>
        Callbacks.Run(static call => call.Pool.ItemSetArg(call.Item, call.Arguments), (Pool: this, Item: instance, Arguments: args));

    private protected static string Number(int number) => number.ToString("#000");

    private static bool IsLive(T instance) => EngineObject.IsAlive(instance);

    private T? Reuse(object?[]? args)
    {
        while (despawned.Count > 0)
        {
            T instance = despawned[0];
            despawned.RemoveAt(0);
            spawned.Add(instance);
            if (!EngineObject.IsAlive(instance))
                throw new InvalidOperationException("确定你没有自己销毁实例对象!");
            // Its last owner may have gone on using it.
            if (!ItemRecycle(instance))
            {
                spawned.Remove(instance);
                Destruct(instance);
                continue;
            }

            if (logMessages)
                Log.Info($"[对象池] {name} : 从闲置列表取出了一个对象 '{instance}'.");
            ItemReuse(instance);
            PassArguments(instance, args);
            return instance;
        }

        return null;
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
        // Only as many as there are now: destroy hooks may return further instances without end.
        for (int left = instances.Count; left > 0 && instances.Count > 0; left--)
        {
            T newest = instances[^1];
            instances.RemoveAt(instances.Count - 1);
            Destruct(newest);
        }
    }

    private void SetActive(T instance, bool value) =>
        Callbacks.Run(static call => call.Pool.ItemSetActive(call.Item, call.Value), (Pool: this, Item: instance, Value: value));

    private void Destruct(T instance) => Callbacks.Run(static call => call.Pool.ItemDestruct(call.Item), (Pool: this, Item: instance));
}
