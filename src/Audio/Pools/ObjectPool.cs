namespace Tovin.Extension;

/// <summary>A last-in first-out pool that keeps at most <see cref="MaxPoolSize"/> idle objects.</summary>
public abstract class ObjectPool<T>(T? baseObject, int maxInternalPoolSize) where T : class
{
    protected int MaxPoolSize { get; } = maxInternalPoolSize;

    /// <summary>The object that new ones are made from.</summary>
    protected T? BaseObject { get; } = baseObject;

    protected internal List<T> Pool { get; } = [];

    /// <summary>Creates idle objects ahead of time, regardless of <see cref="MaxPoolSize"/>.</summary>
    public virtual void Init(int initialCount)
    {
        for (int i = 0; i < initialCount && CreateObject() is { } created; i++)
            Pool.Add(created);
    }

    /// <summary>Null when the pool is empty and can create no more.</summary>
    public virtual T? Extract()
    {
        if (Pool.Count == 0)
            return CreateObject();
        T last = Pool[^1];
        Pool.RemoveAt(Pool.Count - 1);
        return last;
    }

    public virtual void Recycle(T obj)
    {
        if (Pool.Count == MaxPoolSize)
            DestroyObject(obj);
        else
            Pool.Add(obj);
    }

    protected abstract T? CreateObject();

    protected abstract void DestroyObject(T instance);
}
