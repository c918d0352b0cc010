using System.Buffers;
using System.Runtime.ExceptionServices;
using Engine.Application;

namespace Engine.Scene;

/// <summary>A node of the scene hierarchy, with a name, a transform and components.</summary>
public sealed class SceneObject : EngineObject
{
    private readonly List<Component> components = new(4);
    private readonly Transform transform;
    private bool active = true, isTemplate;

    /// <summary>Creates an active object with an identity local pose, as a root or under <paramref name="parent"/>.</summary>
    public SceneObject(string name, Transform? parent = null) : this(name, parent, isTemplate: false, isHeld: false) => Tree.Lifecycle.Refresh(this);

    /// <summary>With <paramref name="isHeld"/>, the hierarchy stays inactive until <see cref="ReleaseHold"/>, so it can be populated first.</summary>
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
        Tree.MarkStructureChanged();
    }

    /// <summary>The object's transform; never null.</summary>
    public Transform Transform
    {
        get
        {
            ThrowIfDestroyed();
            return transform;
        }
    }

    /// <summary>The object's own active flag; see also <see cref="ActiveInTree"/>. Changing it runs the enable or disable hooks immediately.</summary>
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

    /// <summary>True if this object and all its ancestors are active.</summary>
    public bool ActiveInTree { get; internal set; }

    /// <summary>Changes when the object is activated or handed out by a pool. Code that keeps a pooled object across a callback compares it.</summary>
    public int Life { get; private set; }

    /// <summary>The layer (0 to 31) that cameras, lights and physics queries filter by.</summary>
    public int Layer
    {
        get;
        set
        {
            MainQueue.AssertMainThread();
            if (field == value)
                return;
            field = value;
            Tree.MarkStructureChanged();
        }
    }

    /// <summary>A free-form label for game code; empty by default.</summary>
    public string Tag
    {
        get;
        set
        {
            MainQueue.AssertMainThread();
            field = value ?? "";
        }
    } = "";

    /// <summary>The name of the current scene; null for a template or a destroyed object.</summary>
    public string? SceneName => isTemplate || IsRemoved ? null : Tree.SceneName;

    /// <summary>True for a template: loaded content that is never active and exists only to be cloned.</summary>
    public bool IsTemplate => isTemplate;

    /// <summary>Adds a component. Logs an error and returns null if the type is abstract, or is allowed only once and already present.</summary>
    /// <remarks>On an active object, <c>OnCreated</c> and <c>OnEnabled</c> run inside this call, and their exceptions reach the caller.</remarks>
    public T Add<T>() where T : Component => (T)Add(typeof(T));

    /// <summary>Adds a component of <paramref name="type"/>; behaves like <see cref="Add{T}"/>.</summary>
    public Component Add(Type type)
    {
        ArgumentNullException.ThrowIfNull(type);
        ThrowIfDestroyed();
        if (WhyCannotAdd(type) is { } why)
        {
            Log.Error(why, this);
            return null!;
        }

        Component component = Attach(ComponentKind.Of(type).Make());
        if (ActiveInTree && component.Wake() is { } error)
            ExceptionDispatchInfo.Throw(error);
        return component;
    }

    /// <summary>Returns this object's first component assignable to the class or interface, or null.</summary>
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

    /// <summary>Returns this object's first component assignable to <paramref name="type"/>, or null.</summary>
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

    /// <summary>Searches this object and its descendants depth first for a component; null if none. Skips inactive objects by default.</summary>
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

    /// <summary>Searches this object and its descendants depth first for a component of <paramref name="type"/>; null if none.</summary>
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

    /// <summary>Searches this object and then its ancestors for a component; null if none. Skips inactive objects by default.</summary>
    public T? GetAbove<T>(bool inactive = false) where T : class
    {
        for (Transform? t = Transform; t is not null; t = t.Parent)
        {
            if ((inactive || t.SceneObject.ActiveInTree) && t.SceneObject.Get<T>() is { } found)
                return found;
        }

        return null;
    }

    /// <summary>Returns a new array of this object's components of a type.</summary>
    public T[] GetAll<T>() where T : class
    {
        ThrowIfDestroyed();
        var found = new List<T>();
        Collect(found);
        return [.. found];
    }

    /// <summary>Returns a new array of the matching components of this object and its descendants, depth first.</summary>
    public T[] GetAllBelow<T>(bool inactive = false) where T : class
    {
        var found = new List<T>();
        CollectBelow(found, inactive);
        return [.. found];
    }

    /// <summary>Clears <paramref name="into"/> and fills it with the matching components of this object and its descendants, depth first.</summary>
    public void GetAllBelow<T>(List<T> into, bool inactive = false) where T : class
    {
        ArgumentNullException.ThrowIfNull(into);
        into.Clear();
        CollectBelow(into, inactive);
    }

    /// <summary>Invokes the named method on every component that has it, even if private or inactive, and returns the number of receivers.</summary>
    /// <remarks>With <paramref name="below"/>, descendants receive the call too. Exceptions from receivers are logged.</remarks>
    public int Call(string method, object? argument = null, bool below = false)
    {
        ArgumentNullException.ThrowIfNull(method);
        ThrowIfDestroyed();
        int receivers = 0;
        Component[] present = RentComponents(out int count);
        for (int i = 0; i < count; i++)
        {
            if (!present[i].IsPendingDestroy && CallsByName.Invoke(present[i], method, argument, out _))
                receivers++;
        }

        ArrayPool<Component>.Shared.Return(present, clearArray: true);
        if (!below || IsRemoved)
            return receivers;
        Transform[] children = RentCopy(transform.Children, out count);
        for (int i = 0; i < count; i++)
        {
            if (!children[i].IsRemoved)
                receivers += children[i].SceneObject.Call(method, argument, below: true);
        }

        ArrayPool<Transform>.Shared.Return(children, clearArray: true);
        return receivers;
    }

    /// <summary>Call when the owner returns the object to its pool: hides it and ends every <see cref="Lease{T}"/> to it and its components.</summary>
    public void Recycle()
    {
        Revision++;
        if (!IsPendingDestroy)
            Active = false;
    }

    /// <summary>Call when a pool hands the object out, so that its next owner can prepare it before activating it.</summary>
    public void BeginLife() => Life++;

    /// <summary>Keeps this object's root, with all its descendants, alive when another scene is loaded.</summary>
    public void KeepAcrossScenes() => Transform.Root.SceneObject.IsKept = true;

    /// <summary>Returns the oldest active object with exactly this name, or null. Scans the whole scene.</summary>
    public static SceneObject? Find(string name) => Module<SceneTree>.Current.Find(name);

    /// <summary>Returns the oldest component of a type in the scene, or null. Skips inactive objects by default.</summary>
    public static T? FindFirst<T>(bool inactive = false) where T : class => Module<SceneTree>.Current.FindFirst<T>(inactive);

    /// <summary>Returns all components of a type in the scene, oldest first. Skips inactive objects by default.</summary>
    public static T[] FindAll<T>(bool inactive = false) where T : class => Module<SceneTree>.Current.FindAll<T>(inactive);

    internal SceneTree Tree { get; }

    /// <summary>Incremented whenever the object is returned to a pool.</summary>
    internal int Revision { get; private set; }

    internal bool IsKept { get; private set; }

    /// <summary>Forces the object to be inactive while it is being populated or destroyed.</summary>
    internal bool IsHeld { get; set; }

    /// <summary>True once the destroy hooks have started; the object may still be linked into the hierarchy.</summary>
    internal bool IsEnding { get; set; }

    internal List<Component> Components => components;

    internal bool OwnActive => active;

    internal bool ShouldBeActive => active && !IsHeld && !isTemplate && (transform.Parent is null || transform.Parent.SceneObject.ActiveInTree);

    /// <summary>Sets the active flag without running hooks, for loading and cloning.</summary>
    internal void SetActiveQuietly(bool value) => active = value;

    /// <summary>Attaches a component without running its creation or enable hooks.</summary>
    internal Component Attach(Component component)
    {
        component.Attach(this);
        components.Add(component);
        if (!isTemplate)
            Tree.Enter(component);
        Tree.MarkStructureChanged();
        component.Attached();
        return component;
    }

    /// <summary>Returns the reason why a component of this type can't be added, or null if it can.</summary>
    internal string? WhyCannotAdd(Type type)
    {
        if (!typeof(Component).IsAssignableFrom(type) || type.IsAbstract || type.ContainsGenericParameters)
            return $"{type.FullName} can't be added to \"{Name}\": it is not a concrete component class.";
        if (ComponentKind.Of(type).OnlyOne is { } only && Get(only) is not null)
            return $"\"{Name}\" already has a {only.Name}, and only one is allowed.";
        return null;
    }

    /// <summary>Clears <see cref="IsHeld"/> once the hierarchy is populated, and activates it.</summary>
    internal void ReleaseHold()
    {
        IsHeld = false;
        Tree.Lifecycle.Refresh(this);
    }

    internal void ParentChanged()
    {
        Tree.MarkStructureChanged();
        bool template = transform.Parent is { SceneObject.IsTemplate: true };
        if (template != isTemplate)
            MoveAcross(template);
        Tree.Lifecycle.Refresh(this);
    }

    internal override void MarkPendingDestroy()
    {
        base.MarkPendingDestroy();
        foreach (Component component in components)
            component.MarkPendingDestroy();
    }

    internal override void Remove()
    {
        if (!IsEnding)
            Tree.Lifecycle.End(this);
    }

    /// <summary>Destroys one of this object's components.</summary>
    internal void Remove(Component component)
    {
        if (component.HasEnded)
            return;
        component.End();
        components.Remove(component);
        Tree.Leave(component);
        Tree.MarkStructureChanged();
    }

    /// <summary>Unregisters the object and its components from the scene, after the destroy hooks have run.</summary>
    internal void Leave()
    {
        foreach (Component component in components)
            Tree.Leave(component);
        Tree.Objects.Remove(this);
        base.Remove();
    }

    /// <summary>Unlinks the destroyed object from a parent or children that survive it.</summary>
    internal void UnlinkFromSurvivors() => transform.UnlinkFromSurvivors();

    /// <summary>The components as they are now, for calls that may add and remove some. The caller returns the array to the shared pool.</summary>
    internal Component[] RentComponents(out int count) => RentCopy(components, out count);

    /// <summary>Copies a list into a rented array, so that the list may change during iteration. The caller returns the array.</summary>
    private static T[] RentCopy<T>(List<T> list, out int count)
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
