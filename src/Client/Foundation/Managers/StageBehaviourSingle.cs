using Engine.Application;
using Engine.Scene;

/// <summary>A component of which there is one, on an object of its own that outlives the scenes.</summary>
public abstract class StageBehaviourSingle<T> : StageBehaviour, iStageBehaviourSingleBase where T : StageBehaviourSingle<T>
{
    private static T? current;
    private Transform? ownTransform;

    static StageBehaviourSingle() => App.Ended += static () => current = null;

    public static T instance => GetInstance();

    /// <summary>The transform of the singleton's own object.</summary>
    protected Transform tran => ownTransform != null ? ownTransform : ownTransform = Transform;

    public static T GetInstance() => current != null ? current : Create();

    /// <summary>Whether the singleton exists and lives; never makes it.</summary>
    public static bool CheckInstance() => current != null;

    /// <summary>Clears the singleton and removes its object. The next access makes a new one.</summary>
    public void Destroy()
    {
        Clear();
        StageBehaviourSingleMgr.Remove(this);
        Destroy(SceneObject);
    }

    /// <summary>Once, before the instance can be reached: asking for it here would make a second one.</summary>
    protected virtual void OnInit() { }
    protected virtual void OnUpdate(float deltaTime) { }
    public virtual void Clear() { }

    protected override void OnCreated() => OnInit();

    protected override void OnFrame() => OnUpdate(Time.Delta);

    private static T Create()
    {
        var holder = new SceneObject(typeof(T).Name, RootUtility.managerRoot);
        try
        {
            current = holder.Add<T>();
        }
        catch
        {
            // Half made, it would go on in every frame beside its successor.
            DestroyNow(holder);
            throw;
        }

        StageBehaviourSingleMgr.Add(current);
        return current;
    }
}
