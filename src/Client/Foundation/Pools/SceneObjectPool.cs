using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>Copies of one template. What comes back last goes out first.</summary>
public class SceneObjectPool
{
    /// <summary>Called with every new copy.</summary>
    public Action<SceneObject>? InitCallBack;
    /// <summary>How long the first culling waits after too many came back.</summary>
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

    /// <summary>For information: the pool makes as many copies as are asked for.</summary>
    public int limitAmount { get; private set; }

    public int cacheCount => cacheStack.Count;

    public bool cullingActive { get; private set; }

    /// <summary>Whether every copy made is back. The name says the opposite; callers rely on the answer.</summary>
    public bool IsUsing() => cacheStack.Count == totalInstanceCnt;

    public void SetParams(SceneObject? template, int cullAbove, float cullDelay, uint cullMaxPerPass, int limitAmount)
    {
        this.template = template;
        this.cullAbove = cullAbove;
        this.cullDelay = cullDelay;
        this.cullMaxPerPass = cullMaxPerPass;
        this.limitAmount = limitAmount;
    }

    /// <summary>An active copy: one that came back, else a new one.</summary>
    public SceneObject? NextAvailableObject()
    {
        SceneObject? copy = GetFromCache();
        return copy != null ? copy : Instantiate();
    }

    /// <summary>The copy that came back last, now active.</summary>
    public SceneObject? GetFromCache()
    {
        if (!cacheStack.TryPop(out SceneObject? copy))
            return null;
        copy.Active = true;
        return copy;
    }

    /// <summary>A new, active copy.</summary>
    public SceneObject? Instantiate()
    {
        SceneObject? copy = NewObjectInstance();
        if (copy == null)
            return null;
        copy.Active = true;
        InitCallBack?.Invoke(copy);
        return copy;
    }

    /// <summary>Hides a copy until it is needed. Nothing tests that it is one, or that it is not here already.</summary>
    public void ReturnObjectToPool(SceneObject po) => AddObjectToPool(po);

    /// <summary>Destroys some of those that are too many. A pass that comes late is made up for in the next frames.</summary>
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

    /// <summary>Destroys the copies that are here and forgets those that are out.</summary>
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
        instance.Active = false;
        cacheStack.Push(instance);
        instance.Transform.SetParent(poolRoot, keepWorld: false);
        if (cullingActive || cacheStack.Count <= cullAbove)
            return;
        cullingActive = true;
        cullTime = Time.Now + startCullDelay;
    }
}
