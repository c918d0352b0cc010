using Engine.Application;
using Engine.Scene;

/// <summary>A singleton component, created on first use on its own scene object, which survives scene loads.</summary>
public abstract class StageBehaviourSingle<T> : StageBehaviour, iStageBehaviourSingleBase where T : StageBehaviourSingle<T>
{
    private static T? current;
    private Transform? ownTransform;

    static StageBehaviourSingle() => App.Ended += static () => current = null;

    public static T instance => GetInstance();

    /// <summary>The transform of the singleton's own object.</summary>
    protected Transform tran => ownTransform.OrNull() ?? (ownTransform = Transform);

    public static T GetInstance() => current.OrNull() ?? Create();

    /// <summary>Whether a live instance exists, without creating one.</summary>
    public static bool CheckInstance() => current != null;

    /// <summary>Clears the singleton and destroys its object. The next access creates a new instance.</summary>
    public void Destroy()
    {
        Clear();
        StageBehaviourSingleMgr.Remove(this);
        Destroy(SceneObject);
    }

    /// <summary>Called once, before <see cref="instance"/> is set: reading that here would create a second instance.</summary>
    protected virtual void OnInit() { }
    protected virtual void OnUpdate(float deltaTime) { }
    public virtual void Clear() { }

    protected override void OnCreated() => OnInit();

    protected override void OnFrame() => OnUpdate(Time.Delta);

    private static T Create()
    {
        // Keep the object itself, not only its root: the game may move it elsewhere.
        var holder = new SceneObject(typeof(T).Name);
        holder.KeepAcrossScenes();
        holder.Transform.SetParent(RootUtility.managerRoot, keepWorld: false);
        current = holder.Add<T>();
        StageBehaviourSingleMgr.Add(current);
        return current;
    }
}
