using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Creates the per-key clone pools of the actor resource managers and of the light model loader.</summary>
internal static class ModelPools
{
    private const float CullInterval = 0.05f;
    private const float FirstCullDelay = 1;

    private static readonly Dictionary<string, Type> nameOwners = [];

    static ModelPools() => App.Ended += nameOwners.Clear;

    public static SceneObjectPool Create(object manager, string key, SceneObject template, int keepCount, uint maxCulledPerPass)
    {
        // Pool names are global, but one key may name a skeleton, a part and a model. Only the first manager gets the bare key.
        Type owner = manager.GetType();
        string name = nameOwners.TryAdd(key, owner) || nameOwners[key] == owner ? key : $"{owner.Name}:{key}";
        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(template, name, keepCount, CullInterval, maxCulledPerPass)!;
        pool.startCullDelay = FirstCullDelay;
        return pool;
    }
}
