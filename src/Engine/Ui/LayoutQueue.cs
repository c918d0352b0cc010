using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Layouts that have to look at their children again.</summary>
internal sealed class LayoutQueue
{
    private readonly CreationList<ChildLayout> layouts = new();
    private List<SceneObject> dirty = [], running = [];
    private int seenStructure;

    public bool IsDirty => dirty.Count > 0;

    public void Add(ChildLayout layout)
    {
        layouts.Add(layout);
        Mark(layout.SceneObject);
    }

    public void Remove(ChildLayout layout) => layouts.Remove(layout);

    /// <summary>The wanted size of an object has changed: the outermost layout that depends on it runs anew.</summary>
    public void Mark(SceneObject changed)
    {
        SceneObject top = changed;
        bool isLaidOut = TakesPart(changed);
        while (top.Transform.Parent is { } parent && TakesPart(parent.SceneObject))
        {
            top = parent.SceneObject;
            isLaidOut = true;
        }

        if (isLaidOut && !dirty.Contains(top))
            dirty.Add(top);
    }

    /// <summary>A size matters to the layout of its own children and to the one in which it stands.</summary>
    public void SizeChanged(UiRectangle rectangle)
    {
        if (TakesPart(rectangle.SceneObject) || rectangle.Transform.Parent is { } parent && TakesPart(parent.SceneObject))
            Mark(rectangle.SceneObject);
    }

    /// <summary>Finds the layouts whose children have come, gone or changed places.</summary>
    public void NoticeChildren(int structure)
    {
        if (structure == seenStructure)
            return;
        seenStructure = structure;
        for (int i = 0; i < layouts.Count; i++)
        {
            if (layouts[i] is { } layout && layout.HasOtherChildren())
                Mark(layout.SceneObject);
        }

        layouts.Compact();
    }

    public void Run()
    {
        (dirty, running) = (running, dirty);
        foreach (SceneObject top in running)
        {
            if (top.IsRemoved || !top.ActiveInTree)
                continue;
            Measure(top.Transform, 0);
            Arrange(top.Transform, 0);
            Measure(top.Transform, 1);
            Arrange(top.Transform, 1);
        }

        running.Clear();
    }

    private static bool TakesPart(SceneObject o) => o.Get<ChildLayout>() is { IsActive: true } || o.Get<FitContent>() is { IsActive: true };

    /// <summary>From the leaves up.</summary>
    private static void Measure(Transform t, int axis)
    {
        for (int i = 0; i < t.ChildCount; i++)
        {
            Transform child = t.Child(i);
            if (child.SceneObject.ActiveInTree && TakesPart(child.SceneObject))
                Measure(child, axis);
        }

        if (t.SceneObject.Get<ChildLayout>() is { IsActive: true } layout)
            Call(layout, static (layout, axis) => layout.Measure(axis), axis);
        if (t.SceneObject.Get<FitContent>() is { IsActive: true } fit)
            Call(fit, static (fit, axis) => fit.Fit(axis), axis);
    }

    /// <summary>From the root down.</summary>
    private static void Arrange(Transform t, int axis)
    {
        if (t.SceneObject.Get<ChildLayout>() is { IsActive: true } layout)
            Call(layout, static (layout, axis) => layout.Arrange(axis), axis);
        for (int i = 0; i < t.ChildCount; i++)
        {
            Transform child = t.Child(i);
            if (child.SceneObject.ActiveInTree && TakesPart(child.SceneObject))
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
