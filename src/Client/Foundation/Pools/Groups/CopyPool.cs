using Engine.Scene;

namespace QUON.NewPool;

/// <summary>A pool whose instances are copies of a scene object, under a root of their own.</summary>
public abstract class CopyPool<T> : ObjectPool<T> where T : Component
{
    private const string CopyMark = "(Clone)";

    /// <summary>Under which new copies stand. Without one the pool makes a root.</summary>
    public Transform? parent;

    private protected SceneObject? templateObject;

    private bool isKept;

    private protected CopyPool() { }

    /// <summary>The object that is copied.</summary>
    public abstract SceneObject? templateGO { get; }

    /// <summary>Whether the root stays when another scene is loaded.</summary>
    public bool keepAcrossScenes
    {
        get => isKept;
        set
        {
            isKept = value;
            KeepRoot();
        }
    }

    /// <summary>The root, while it lives.</summary>
    internal Transform? Root => parent != null ? parent : null;

    public override void inspectorInstanceConstructor()
    {
        SceneObject template = templateGO!;
        if (parent == null)
            parent = new SceneObject(WithoutCopyMark(template.Name) + "Pool").Transform;
        KeepRoot();
    }

    /// <summary>Destroys all instances, the root, and the template unless that belongs to the content.</summary>
    public override void SelfDestruct()
    {
        base.SelfDestruct();
        if (templateObject is { IsTemplate: false })
            EngineObject.Destroy(templateObject);
        if (parent != null)
            EngineObject.Destroy(parent.SceneObject);
    }

    protected override void ItemDestruct(T instance)
    {
        if (instance != null)
            EngineObject.Destroy(instance.SceneObject);
    }

    protected override void ItemSetActive(T instance, bool value)
    {
        // One that was destroyed by others shows when it is next spawned.
        if (instance != null)
            instance.SceneObject.Active = value;
    }

    /// <summary>Calls "SetArg" on all components of the instance and below it.</summary>
    protected override void ItemSetArg(T instance, object?[]? args) => instance.SceneObject.Call("SetArg", args, below: true);

    private protected static string WithoutCopyMark(string name) => name.Replace(CopyMark, "");

    private void KeepRoot()
    {
        if (isKept && parent != null)
            parent.SceneObject.KeepAcrossScenes();
    }
}
