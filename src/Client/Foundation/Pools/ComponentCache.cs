using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>The components of one type that wait to be rented, under a root object with the template from which new ones are copied.</summary>
public class ComponentCache(Type cpType, int poolSize, float cullDelay, uint cullMaxPerPass)
{
    private readonly Queue<Component> idle = new();
    private Transform? mRootTran;
    private Component? templateObject;
    private float cullTime;

    public int poolSize { get; } = poolSize;

    public string templeteName { get; } = cpType.Name;

    public int Count => idle.Count;

    public bool cullingActive { get; set; }

    /// <summary>Made on first use.</summary>
    public Transform rootTran
    {
        get
        {
            if (mRootTran == null)
            {
                var root = new SceneObject($"{templeteName}_Pool", RootUtility.poolRootTran);
                root.KeepAcrossScenes();
                mRootTran = root.Transform;
            }

            return mRootTran;
        }
    }

    /// <summary>Made on first use; null when objects can't have a component of that type.</summary>
    public Component? templete
    {
        get
        {
            if (templateObject == null)
            {
                // Inactive from the start: what nobody rented must not run.
                var holder = new SceneObject($"{templeteName}_t", rootTran) { Active = false };
                templateObject = holder.Add(cpType);
                if (templateObject == null)
                    EngineObject.Destroy(holder);
            }

            return templateObject;
        }
    }

    /// <summary>Whether anything was rented since the cache was made or cleared.</summary>
    internal bool HasRoot => mRootTran != null;

    /// <summary>The component given back longest ago, else a new one at the top of the scene.</summary>
    public StageBehaviour? GetStageBehaviour()
    {
        while (idle.TryDequeue(out Component? oldest))
        {
            if (oldest != null && oldest is StageBehaviour behaviour)
                return behaviour;
        }

        if (templete == null)
            return null;
        Component copy = EngineObject.Clone(templete);
        copy.Name = templeteName;
        return copy as StageBehaviour;
    }

    public void DoAdd(Component instance)
    {
        instance.SceneObject.Active = false;
        Transform place = instance.Transform;
        place.SetParent(rootTran, keepWorld: false);
        place.LocalAngles = Vector3.Zero;
        place.LocalPosition = Vector3.Zero;
        place.LocalScale = Vector3.One;
        idle.Enqueue(instance);
        if (cullingActive || idle.Count <= poolSize)
            return;
        cullingActive = true;
        cullTime = Time.Now + cullDelay;
    }

    /// <summary>Destroys some of those that are too many, the oldest first. A pass that comes late is made up for in the next frames.</summary>
    public void CullingUpdate(float curTime)
    {
        if (curTime < cullTime)
            return;
        cullTime += cullDelay;
        for (uint culled = 0; idle.Count > poolSize && culled < Math.Max(cullMaxPerPass, 1); culled++)
        {
            Component oldest = idle.Dequeue();
            if (oldest != null)
                EngineObject.Destroy(oldest.SceneObject);
        }

        cullingActive = idle.Count > poolSize;
    }

    public void Clear()
    {
        if (mRootTran != null)
            EngineObject.Destroy(mRootTran.SceneObject);
        mRootTran = null;
        templateObject = null;
        idle.Clear();
    }

    internal bool Contains(Component instance) => idle.Contains(instance);
}
