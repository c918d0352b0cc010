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

    public void SetParams(SceneObject? template, int cullAbove, float cullDelay, uint cullMaxPerPass, int limitAmount)
    {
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
            if (copy != null)
            {
                copy.Active = true;
                return copy;
            }

            // Its last owner has destroyed it.
            totalInstanceCnt--;
        }

        return null;
    }

    /// <summary>Creates an active clone; null when the template is missing.</summary>
    public SceneObject? Instantiate()
    {
        SceneObject? copy = NewObjectInstance();
        if (copy == null)
            return null;
        copy.Active = true;
        Callbacks.Run(InitCallBack, copy);
        return copy;
    }

    /// <summary>Deactivates a clone and pools it. Foreign objects are not detected; an idle one is ignored.</summary>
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

    private SceneObject? NewObjectInstance()
    {
        if (template == null)
        {
            Log.Error("@========== pool templete template is null ~~~");
            return null;
        }

        totalInstanceCnt++;
        return EngineObject.Clone(template);
    }

    private void AddObjectToPool(SceneObject instance)
    {
        if (poolRoot == null)
            return;
        instance.Recycle();
        // Its own hooks may have returned it already.
        if (cacheStack.Contains(instance))
            return;
        cacheStack.Push(instance);
        if (instance != null)
            instance.Transform.SetParent(poolRoot, keepWorld: false);
        if (cullingActive || cacheStack.Count <= cullAbove)
            return;
        cullingActive = true;
        cullTime = Time.Now + startCullDelay;
    }
}
