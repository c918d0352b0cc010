using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Pools of scene objects by name.</summary>
public class ObjectPoolManager : StageBehaviourSingle<ObjectPoolManager>
{
    private readonly Dictionary<string, SceneObjectPool> poolsByName = [];
    private readonly List<SceneObjectPool> pools = [];

    /// <summary>Creates a pool, or reconfigures the one of that name, which defaults to the template's. Null without a template.</summary>
    public SceneObjectPool? CreatePool(
        SceneObject? template, string? poolName = null, int cullAbove = 10, float cullDelay = 0.01f, uint cullMaxPerPass = 3,
        int limitAmount = int.MaxValue, int initCount = 0)
    {
        if (template == null)
        {
            Log.Error("SceneObjectPool.CreatePool ERROR !!  template == null,  poolName: " + poolName);
            return null;
        }

        if (string.IsNullOrEmpty(poolName))
            poolName = template.Name;
        if (poolsByName.TryGetValue(poolName, out SceneObjectPool? pool))
        {
            pool.SetParams(template, cullAbove, cullDelay, cullMaxPerPass, limitAmount);
            return pool;
        }

        pool = new SceneObjectPool(template, cullAbove, cullDelay, cullMaxPerPass, limitAmount, initCount) { PoolName = poolName };
        poolsByName.Add(poolName, pool);
        pools.Add(pool);
        return pool;
    }

    public void DestroyPool(SceneObjectPool pool)
    {
        if (!pools.Remove(pool))
            return;
        poolsByName.Remove(pool.PoolName);
        pool.ClearAllCache();
    }

    protected override void OnUpdate(float deltaTime)
    {
        float now = Time.Now;
        for (int i = 0; i < pools.Count; i++)
        {
            if (pools[i].cullingActive)
                pools[i].CullingUpdate(now);
        }
    }
}
