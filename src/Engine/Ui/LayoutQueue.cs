using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Collects the layouts that are dirty and runs them.</summary>
internal sealed class LayoutQueue
{
    private readonly CreationList<ChildLayout> layouts = new();
    private readonly HashSet<SceneObject> queued = [];
    private List<SceneObject> dirty = [], running = [];
    private int seenStructure;

    public bool IsDirty => dirty.Count > 0;

    public void Add(ChildLayout layout)
    {
        layouts.Add(layout);
        Mark(layout.SceneObject);
    }

    public void Remove(ChildLayout layout) => layouts.Remove(layout);

    /// <summary>Queues the outermost layout that depends on the object's preferred size.</summary>
    public void Mark(SceneObject changed)
    {
        SceneObject top = changed;
        bool isLaidOut = HasLayout(changed);
        while (top.Transform.Parent is { } parent && HasLayout(parent.SceneObject))
        {
            top = parent.SceneObject;
            isLaidOut = true;
        }

        if (isLaidOut && queued.Add(top))
            dirty.Add(top);
    }

    /// <summary>Queues the layouts that a resize affects: the rectangle's own and its parent's.</summary>
    public void SizeChanged(UiRectangle rectangle)
    {
        if (HasLayout(rectangle.SceneObject) || rectangle.Transform.Parent is { } parent && HasLayout(parent.SceneObject))
            Mark(rectangle.SceneObject);
    }

    /// <summary>Queues the layouts whose children were added, removed or reordered.</summary>
    public void MarkChangedChildren(int structure)
    {
        if (structure == seenStructure)
            return;
        seenStructure = structure;
        for (int i = 0; i < layouts.Count; i++)
        {
            if (layouts[i] is { } layout && layout.HaveChildrenChanged())
                Mark(layout.SceneObject);
        }

        layouts.Compact();
    }

    public void Run()
    {
        // A layout of the game may scroll, which asks for this again.
        if (running.Count > 0)
            return;
        (dirty, running) = (running, dirty);
        queued.Clear();
        foreach (SceneObject top in running)
        {
            if (!top.IsRemoved && top.ActiveInTree)
                Callbacks.Run(LayOut, top);
        }

        running.Clear();
    }

    // The game's layouts may destroy objects, which then throw when they are read.
    private static void LayOut(SceneObject top)
    {
        Measure(top.Transform, 0);
        Arrange(top.Transform, 0);
        Measure(top.Transform, 1);
        Arrange(top.Transform, 1);
    }

    private static bool HasLayout(SceneObject o) => o.Get<ChildLayout>() is { IsActive: true } || o.Get<FitContent>() is { IsActive: true };

    /// <summary>Measures bottom-up: children before their parent.</summary>
    private static void Measure(Transform t, int axis)
    {
        for (int i = 0; i < t.ChildCount; i++)
        {
            Transform child = t.Child(i);
            if (child.SceneObject.ActiveInTree && HasLayout(child.SceneObject))
                Measure(child, axis);
        }

        if (t.SceneObject.Get<ChildLayout>() is { IsActive: true } layout)
            Call(layout, static (layout, axis) => layout.Measure(axis), axis);
        if (t.SceneObject.Get<FitContent>() is { IsActive: true } fit)
            Call(fit, static (fit, axis) => fit.Fit(axis), axis);
    }

    /// <summary>Arranges top-down: a parent before its children.</summary>
    private static void Arrange(Transform t, int axis)
    {
        if (t.SceneObject.Get<ChildLayout>() is { IsActive: true } layout)
            Call(layout, static (layout, axis) => layout.Arrange(axis), axis);
        for (int i = 0; i < t.ChildCount; i++)
        {
            Transform child = t.Child(i);
            if (child.SceneObject.ActiveInTree && HasLayout(child.SceneObject))
                Arrange(child, axis);
        }
    }

    private static void Call<T>(T component, Action<T, int> hook, int axis) where T : Component
    {
        try
        {
            hook(component, axis);
        }
        catch (Exception e)
        {
            Log.Exception(e, component);
        }
    }
}
