using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>The idle components of one type, kept under a root object along with the template that new ones are cloned from.</summary>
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

    /// <summary>The parent of the idle components, created on first use.</summary>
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

    /// <summary>The component to clone, created on first use; null when the type can't be added to a scene object.</summary>
    public Component? templete
    {
        get
        {
            if (templateObject == null)
            {
                // Created inactive, so that the template never runs.
                var holder = new SceneObject($"{templeteName}_t", rootTran) { Active = false };
                templateObject = holder.Add(cpType);
                if (templateObject == null)
                    EngineObject.Destroy(holder);
            }

            return templateObject;
        }
    }

    /// <summary>True once a component was rented since the cache was created or cleared.</summary>
    internal bool HasRoot => mRootTran != null;

    /// <summary>Rents the component that has been idle longest, or clones a new one at the scene root.</summary>
    public StageBehaviour? GetStageBehaviour()
    {
        while (idle.TryDequeue(out Component? oldest))
        {
            if (oldest != null && oldest is StageBehaviour behaviour)
            {
                behaviour.SceneObject.BeginLife();
                return behaviour;
            }
        }

        if (templete == null)
            return null;
        Component copy = EngineObject.Clone(templete);
        copy.Name = templeteName;
        return copy as StageBehaviour;
    }

    public void DoAdd(Component instance)
    {
        instance.SceneObject.Recycle();
        // Its own hooks may have returned it already.
        if (Contains(instance))
            return;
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

    /// <summary>Destroys a batch of surplus components, oldest first. Missed passes are caught up in the following frames.</summary>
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
