using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>A last-in, first-out pool of clones of one template.</summary>
public class SceneObjectPool
{
    /// <summary>Invoked for every clone that <see cref="Instantiate"/> creates.</summary>
    public Action<SceneObject>? InitCallBack;
    /// <summary>The seconds between the pool exceeding its size and the first culling pass.</summary>
    public float startCullDelay;

    private readonly Stack<SceneObject> cacheStack = new();
    private readonly List<SceneObject> returning = [];
    private readonly Transform poolRoot = RootUtility.poolRootTran;
    private SceneObject? template;
    private int cullAbove;
    private float cullDelay;
    private uint cullMaxPerPass;
    private float cullTime;
    private int totalInstanceCnt;

    public SceneObjectPool(SceneObject? template, int cullAbove, float cullDelay, uint cullMaxPerPass, int limitAmount, int initCount)
    {
        SetParams(template, cullAbove, cullDelay, cullMaxPerPass, limitAmount);
        startCullDelay = cullDelay;
        for (int i = 0; i < initCount; i++)
        {
            SceneObject? copy = NewObjectInstance();
            if (copy != null)
                AddObjectToPool(copy);
        }
    }

    public string PoolName { get; set; } = "";

    /// <summary>Not enforced: the pool creates as many clones as are requested.</summary>
    public int limitAmount { get; private set; }

    public int cacheCount => cacheStack.Count;

    public bool cullingActive { get; private set; }

    /// <summary>True when every clone is back in the pool. The name says the opposite, but callers rely on this result.</summary>
    public bool IsUsing() => cacheStack.Count == totalInstanceCnt;

    /// <summary>Reconfigures the pool. The clones of a former template are destroyed: idle ones now, rented ones when they are returned.</summary>
    public void SetParams(SceneObject? template, int cullAbove, float cullDelay, uint cullMaxPerPass, int limitAmount)
    {
        if (!ReferenceEquals(this.template, template))
        {
            while (cacheStack.TryPop(out SceneObject? copy))
                Drop(copy);
        }

        this.template = template;
        this.cullAbove = cullAbove;
        this.cullDelay = cullDelay;
        this.cullMaxPerPass = cullMaxPerPass;
        this.limitAmount = limitAmount;
    }

    /// <summary>Rents an active clone, idle or new. Return it with <see cref="ReturnObjectToPool"/>.</summary>
    public SceneObject? NextAvailableObject()
    {
        SceneObject? copy = GetFromCache();
        return copy.OrNull() ?? Instantiate();
    }

    /// <summary>Activates and returns the most recently returned clone; null when none is idle.</summary>
    public SceneObject? GetFromCache()
    {
        while (cacheStack.TryPop(out SceneObject? copy))
        {
            // Its last owner may have gone on using it, or have destroyed it.
            if (copy != null && copy.Recycle())
                return Activate(copy);
            Drop(copy);
        }

        return null;
    }

    /// <summary>Creates an active clone; null when the template is missing.</summary>
    public SceneObject? Instantiate()
    {
        SceneObject? copy = NewObjectInstance();
        if (copy == null)
            return null;
        var lease = new Lease<SceneObject>(Activate(copy));
        if (lease.Value != null && InitCallBack is { } setup)
            Callbacks.Run(static call => call.Copy.SetUp(call.Setup), (Copy: copy, Setup: setup));
        return lease.Value;
    }

    /// <summary>Makes a clone equal its template again and pools it, inactive. Foreign objects are not detected; an idle one is ignored.</summary>
    public void ReturnObjectToPool(SceneObject po) => AddObjectToPool(po);

    /// <summary>Destroys a batch of surplus clones. Missed passes are caught up in the following frames.</summary>
    public void CullingUpdate(float curTime)
    {
        if (curTime < cullTime)
            return;
        cullTime += cullDelay;
        for (uint culled = 0; cacheStack.Count > cullAbove && culled < Math.Max(cullMaxPerPass, 1); culled++)
        {
            EngineObject.Destroy(cacheStack.Pop());
            totalInstanceCnt--;
        }

        cullingActive = cacheStack.Count > cullAbove;
    }

    /// <summary>Destroys the idle clones and stops counting the rented ones.</summary>
    public void ClearAllCache()
    {
        while (cacheStack.TryPop(out SceneObject? copy))
            EngineObject.Destroy(copy);
        InitCallBack = null;
        totalInstanceCnt = 0;
    }

    /// <summary>Null when the clone's own hooks have returned or destroyed it.</summary>
    private static SceneObject? Activate(SceneObject copy)
    {
        var lease = new Lease<SceneObject>(copy);
        copy.Active = true;
        return lease.Value;
    }

    private SceneObject? NewObjectInstance()
    {
        if (template == null)
        {
            Log.Error("@========== pool templete template is null ~~~");
            return null;
        }

        totalInstanceCnt++;
        return SceneObject.CloneForPool(template);
    }

    private void AddObjectToPool(SceneObject instance)
    {
        if (poolRoot == null || returning.Contains(instance) || cacheStack.Contains(instance))
            return;
        returning.Add(instance);
        bool isUsable = instance.Recycle() && !instance.IsPooledCloneOfOther(template);
        returning.Remove(instance);
        if (!isUsable)
        {
            Drop(instance);
            return;
        }

        cacheStack.Push(instance);
        instance.Transform.SetParent(poolRoot, keepWorld: false);
        if (cullingActive || cacheStack.Count <= cullAbove)
            return;
        cullingActive = true;
        cullTime = Time.Now + startCullDelay;
    }

    private void Drop(SceneObject? instance)
    {
        totalInstanceCnt--;
        EngineObject.Destroy(instance);
    }
}
