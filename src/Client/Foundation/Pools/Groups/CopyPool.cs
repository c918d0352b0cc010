using Engine.Scene;

namespace QUON.NewPool;

/// <summary>A pool of clones of a scene object, kept under a common root.</summary>
public abstract class CopyPool<T> : ObjectPool<T> where T : Component
{
    private const string CloneSuffix = "(Clone)";

    /// <summary>The parent of new clones. When null, the pool creates a root object.</summary>
    public Transform? parent;

    private protected SceneObject? templateObject;

    private bool isKept;

    private protected CopyPool() { }

    /// <summary>The object that is cloned.</summary>
    public abstract SceneObject? templateGO { get; }

    /// <summary>Whether the root survives scene loads.</summary>
    public bool keepAcrossScenes
    {
        get => isKept;
        set
        {
            isKept = value;
            KeepRoot();
        }
    }

    /// <summary><see cref="parent"/>, or a real null once that is destroyed.</summary>
    internal Transform? Root => parent.OrNull();

    public override void inspectorInstanceConstructor()
    {
        SceneObject template = templateGO!;
        if (parent == null)
            parent = new SceneObject(WithoutCloneSuffix(template.Name) + "Pool").Transform;
        KeepRoot();
    }

    /// <summary>Destroys all instances, the root and the template, unless the template is a loaded asset.</summary>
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
        // Destroyed outside of the pool, which forgets it at the next spawn.
        if (instance == null)
            return;
        if (value)
            instance.SceneObject.Active = true;
        else
            instance.SceneObject.Recycle();
    }

    /// <summary>Calls "SetArg" on all components of the instance and its descendants.</summary>
    protected override void ItemSetArg(T instance, object?[]? args)
    {
        // The life of a new copy has begun already if its template is active.
        if (!instance.SceneObject.Active)
            instance.SceneObject.BeginLife();
        instance.SceneObject.Call("SetArg", args, below: true);
    }

    private protected static string WithoutCloneSuffix(string name) => name.Replace(CloneSuffix, "");

    private void KeepRoot()
    {
        if (isKept && parent != null)
            parent.SceneObject.KeepAcrossScenes();
    }
}
