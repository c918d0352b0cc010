using Engine.Scene;

namespace QUON.NewPool;

/// <summary>A pool of data objects of one type.</summary>
public class DataObjectPool<T> : ObjectPool<T> where T : DataObject
{
    public override void nameInstance(T instance)
    {
        base.nameInstance(instance);
        instance.Name += Number(totalCount + 1);
    }

    protected override T Instantiate(object?[]? args)
    {
        T instance = DataObject.Create<T>();
        ItemSetArg(instance, args);
        return instance;
    }
}
