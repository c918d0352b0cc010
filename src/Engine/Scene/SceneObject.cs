using System.Buffers;
using System.Runtime.ExceptionServices;
using Engine.Application;

namespace Engine.Scene;

/// <summary>A thing in the scene: a name, a place in the tree, and components.</summary>
public sealed class SceneObject : EngineObject
{
    private readonly List<Component> components = new(4);
    private readonly Transform transform;
    private bool active = true, isTemplate;

    /// <summary>A new, active object at the top or below a parent, in a neutral pose.</summary>
    public SceneObject(string name, Transform? parent = null) : this(name, parent, isTemplate: false, isHeld: false) => Tree.Lifecycle.Refresh(this);

    /// <summary>With <paramref name="isHeld"/> nothing in the new tree is active before <see cref="LetGo"/>: first it is filled.</summary>
    internal SceneObject(string name, Transform? parent, bool isTemplate, bool isHeld)
    {
        Tree = Module<SceneTree>.Current;
        parent?.ThrowIfDestroyed();
        Name = name;
        this.isTemplate = isTemplate || parent is { SceneObject.IsTemplate: true };
        IsHeld = isHeld;
        if (!this.isTemplate)
            Tree.Objects.Add(this);
        transform = new Transform();
        Attach(transform);
        if (parent is not null)
            transform.Link(parent);
        Tree.NoteShape();
    }

    /// <summary>Its place.</summary>
    public Transform Transform
    {
        get
        {
            ThrowIfDestroyed();
            return transform;
        }
    }

    /// <summary>Its own switch; what is above must be active too.</summary>
    public bool Active
    {
        get => active;
        set
        {
            ThrowIfDestroyed();
            active = value;
            Tree.Lifecycle.Refresh(this);
        }
    }

    /// <summary>Whether it and everything above are active.</summary>
    public bool ActiveInTree { get; internal set; }

    /// <summary>A number that cameras, lights and queries choose by.</summary>
    public int Layer
    {
        get;
        set
        {
            MainQueue.DemandMainThread();
            if (field == value)
                return;
            field = value;
            Tree.NoteShape();
        }
    }

    /// <summary>A word that marks it.</summary>
    public string Tag
    {
        get;
        set
        {
            MainQueue.DemandMainThread();
            field = value ?? "";
        }
    } = "";

    /// <summary>The scene in which it stands; null for a template.</summary>
    public string? SceneName => isTemplate || IsRemoved ? null : Tree.SceneName;

    /// <summary>Whether it is content to be cloned, not part of a scene.</summary>
    public bool IsTemplate => isTemplate;

    /// <summary>Adds a component; null only when refused.</summary>
    public T Add<T>() where T : Component => (T)Add(typeof(T));

    /// <summary>Adds a component of a type known at run time; null only when refused.</summary>
    public Component Add(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        ThrowIfDestroyed();
        if (Refusal(type) is { } why)
        {
            Log.Error(why, this);
            return null!;
        }

        Component component = Attach(ComponentKind.Of(type).Make());
        if (ActiveInTree && component.Wake() is { } error)
            ExceptionDispatchInfo.Throw(error);
        return component;
    }

    /// <summary>The first component of a type, a derived one or an interface.</summary>
    public T? Get<T>() where T : class
    {
        ThrowIfDestroyed();
        foreach (Component component in components)
        {
            if (component is T found && !component.IsPendingDestroy)
                return found;
        }

        return null;
    }

    /// <summary>The same for a type known at run time.</summary>
    public Component? Get(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        ThrowIfDestroyed();
        foreach (Component component in components)
        {
            if (type.IsInstanceOfType(component) && !component.IsPendingDestroy)
                return component;
        }

        return null;
    }

    /// <summary>The first component of a type here or below, depth first.</summary>
    public T? GetBelow<T>(bool inactive = false) where T : class
    {
        if ((inactive || ActiveInTree) && Get<T>() is { } own)
            return own;
        foreach (Transform child in Transform.Children)
        {
            if (child.SceneObject.GetBelow<T>(inactive) is { } found)
                return found;
        }

        return null;
    }

    /// <summary>The same for a type known at run time.</summary>
    public Component? GetBelow(Type type, bool inactive = false)
    {
        if ((inactive || ActiveInTree) && Get(type) is { } own)
            return own;
        foreach (Transform child in Transform.Children)
        {
            if (child.SceneObject.GetBelow(type, inactive) is { } found)
                return found;
        }

        return null;
    }

    /// <summary>The first component of a type here or above.</summary>
    public T? GetAbove<T>(bool inactive = false) where T : class
    {
        for (Transform? t = Transform; t is not null; t = t.Parent)
        {
            if ((inactive || t.SceneObject.ActiveInTree) && t.SceneObject.Get<T>() is { } found)
                return found;
        }

        return null;
    }

    /// <summary>All components of a type on this object.</summary>
    public T[] GetAll<T>() where T : class
    {
        ThrowIfDestroyed();
        var found = new List<T>();
        Collect(found);
        return [.. found];
    }

    /// <summary>All components of a type here and below, depth first.</summary>
    public T[] GetAllBelow<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        CollectBelow(found, inactive);
        return [.. found];
    }

    /// <summary>The same into a list, which is emptied first.</summary>
    public void GetAllBelow<T>(List<T> into, bool inactive = false) where T : class
    {
        ArgumentNullException.ThrowIfNull(into);
        into.Clear();
        CollectBelow(into, inactive);
    }

    /// <summary>Runs the method of that name on every component that has it, private or not, inactive or not; gives the number of receivers.</summary>
    public int Call(string method, object? argument = null, bool below = false)
    {
        ArgumentNullException.ThrowIfNull(method);
        ThrowIfDestroyed();
        int receivers = 0;
        Component[] present = Borrow(components, out int count);
        for (int i = 0; i < count; i++)
        {
            if (!present[i].IsPendingDestroy && CallsByName.Invoke(present[i], method, argument, out _))
                receivers++;
        }

        ArrayPool<Component>.Shared.Return(present, clearArray: true);
        if (!below || IsRemoved)
            return receivers;
        Transform[] children = Borrow(transform.Children, out count);
        for (int i = 0; i < count; i++)
        {
            if (!children[i].IsRemoved)
                receivers += children[i].SceneObject.Call(method, argument, below: true);
        }

        ArrayPool<Transform>.Shared.Return(children, clearArray: true);
        return receivers;
    }

    /// <summary>The whole tree in which it stands stays when another scene is loaded.</summary>
    public void KeepAcrossScenes() => Transform.Root.SceneObject.IsKept = true;

    /// <summary>The oldest active object of exactly that name.</summary>
    public static SceneObject? Find(string name) => Module<SceneTree>.Current.Find(name);

    /// <summary>The oldest component of a type in the scene.</summary>
    public static T? FindFirst<T>(bool inactive = false) where T : class => Module<SceneTree>.Current.FindFirst<T>(inactive);

    /// <summary>All components of a type in the scene, the oldest first.</summary>
    public static T[] FindAll<T>(bool inactive = false) where T : class => Module<SceneTree>.Current.FindAll<T>(inactive);

    internal SceneTree Tree { get; }

    internal bool IsKept { get; private set; }

    /// <summary>Not to be active yet, or never again.</summary>
    internal bool IsHeld { get; set; }

    /// <summary>Its last hooks run or have run; it still stands in the tree.</summary>
    internal bool IsEnding { get; set; }

    internal List<Component> Components => components;

    internal bool OwnActive => active;

    internal bool ShouldBeActive => active && !IsHeld && !isTemplate && (transform.Parent is null || transform.Parent.SceneObject.ActiveInTree);

    /// <summary>Its switch before anything is active, as when it is filled from a file.</summary>
    internal void SetActiveQuietly(bool value) => active = value;

    /// <summary>Makes a component part of this object; no hook runs.</summary>
    internal Component Attach(Component component)
    {
        component.Attach(this);
        components.Add(component);
        if (!isTemplate)
            Tree.Enter(component);
        Tree.NoteShape();
        component.Attached();
        return component;
    }

    /// <summary>Why a component of this type can't be added; null when it can.</summary>
    internal string? Refusal(Type type)
    {
        if (!typeof(Component).IsAssignableFrom(type) || type.IsAbstract || type.ContainsGenericParameters)
            return $"{type.FullName} can't be added to \"{Name}\": only component classes that aren't abstract can.";
        if (ComponentKind.Of(type).OnlyOne is { } only && Get(only) is not null)
            return $"\"{Name}\" has a {only.Name} already and takes no second one.";
        return null;
    }

    /// <summary>The tree is filled: what should be active becomes so.</summary>
    internal void LetGo()
    {
        IsHeld = false;
        Tree.Lifecycle.Refresh(this);
    }

    internal void ParentChanged()
    {
        Tree.NoteShape();
        bool template = transform.Parent is { SceneObject.IsTemplate: true };
        if (template != isTemplate)
            MoveAcross(template);
        Tree.Lifecycle.Refresh(this);
    }

    internal override void Doom()
    {
        base.Doom();
        foreach (Component component in components)
            component.Doom();
    }

    internal override void Remove()
    {
        if (!IsEnding)
            Tree.Lifecycle.End(this);
    }

    /// <summary>Ends one component; the object stays.</summary>
    internal void Remove(Component component)
    {
        if (component.HasEnded)
            return;
        component.End();
        components.Remove(component);
        Tree.Leave(component);
        Tree.NoteShape();
    }

    /// <summary>Its last hooks have run: it leaves the scene.</summary>
    internal void Leave()
    {
        foreach (Component component in components)
            Tree.Leave(component);
        Tree.Objects.Remove(this);
        base.Remove();
    }

    /// <summary>A last hook may have moved it, or what it stood below may have gone first: what stays is no longer linked to it.</summary>
    internal void CutLoose() => transform.CutLoose();

    /// <summary>A copy for a walk during which the list may change.</summary>
    private static T[] Borrow<T>(List<T> list, out int count)
    {
        count = list.Count;
        T[] copy = ArrayPool<T>.Shared.Rent(count);
        list.CopyTo(copy);
        return copy;
    }

    private void Collect<T>(List<T> into) where T : class
    {
        foreach (Component component in components)
        {
            if (component is T found && !component.IsPendingDestroy)
                into.Add(found);
        }
    }

    private void CollectBelow<T>(List<T> into, bool inactive) where T : class
    {
        ThrowIfDestroyed();
        if (inactive || ActiveInTree)
            Collect(into);
        foreach (Transform child in transform.Children)
            child.SceneObject.CollectBelow(into, inactive);
    }

    private void MoveAcross(bool template)
    {
        isTemplate = template;
        if (template)
            Tree.Objects.Remove(this);
        else
            Tree.Objects.Add(this);
        foreach (Component component in components)
        {
            if (template)
                Tree.Withdraw(component);
            else
                Tree.Enter(component);
        }

        foreach (Transform child in transform.Children)
            child.SceneObject.MoveAcross(template);
    }
}
