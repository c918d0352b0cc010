using Engine.Application;

namespace Engine.Scene;

/// <summary>Activates, deactivates and destroys objects. Hooks run parent first, and each runs once even if other hooks modify the hierarchy.</summary>
internal sealed class Lifecycle(SceneTree tree)
{
    // Pooled rather than a single list, because a hook can start a nested traversal.
    private readonly Stack<List<SceneObject>> freeLists = new();

    /// <summary>Recomputes the active state of an object and its descendants, then runs the hooks of those that changed.</summary>
    public void Refresh(SceneObject top)
    {
        bool on = top.ShouldBeActive;
        if (on == top.ActiveInTree)
            return;
        List<SceneObject> changed = RentList();
        Switch(top, on, changed);
        tree.MarkStructureChanged();
        foreach (SceneObject o in changed)
        {
            if (on)
                Wake(o);
            else
                Sleep(o);
        }

        ReturnList(changed);
    }

    /// <summary>Destroys an object and its descendants. All destroy hooks run first, while the hierarchy is still readable.</summary>
    public void End(SceneObject top)
    {
        top.MarkPendingDestroy();
        top.IsHeld = true;
        Refresh(top);
        // A disable hook may have destroyed the object re-entrantly.
        if (top.IsEnding)
            return;
        List<SceneObject> ended = RentList();
        End(top, ended);
        // A destroy hook may have added children to an object that was already processed.
        for (int seen = 0; seen < ended.Count;)
        {
            seen = ended.Count;
            for (int i = 0; i < seen; i++)
                EndChildren(ended[i], ended);
        }

        foreach (SceneObject o in ended)
            o.Leave();
        foreach (SceneObject o in ended)
            o.UnlinkFromSurvivors();
        tree.MarkStructureChanged();
        ReturnList(ended);
    }

    private static void Switch(SceneObject o, bool on, List<SceneObject> changed)
    {
        o.ActiveInTree = on;
        changed.Add(o);
        if (on)
        {
            o.BeginLife();
        }
        else
        {
            foreach (Component component in o.Components)
                (component as StageBehaviour)?.StopAllRoutines();
        }

        foreach (Transform child in o.Transform.Children)
        {
            if (child.SceneObject.ShouldBeActive != child.SceneObject.ActiveInTree)
                Switch(child.SceneObject, on, changed);
        }
    }

    private static void Wake(SceneObject o)
    {
        // Hooks may add or remove components, or deactivate the object again.
        for (int i = 0; i < o.Components.Count && o.ActiveInTree;)
        {
            Component component = o.Components[i];
            if (component.Wake() is { } error)
                Log.Exception(error, component);
            i = NextIndex(component, i, o.Components);
        }
    }

    private static void Sleep(SceneObject o)
    {
        for (int i = 0; i < o.Components.Count && !o.ActiveInTree;)
        {
            Component component = o.Components[i];
            component.Sleep();
            i = NextIndex(component, i, o.Components);
        }
    }

    private static void End(SceneObject o, List<SceneObject> ended)
    {
        o.IsEnding = o.IsHeld = true;
        o.MarkPendingDestroy();
        ended.Add(o);
        for (int i = 0; i < o.Components.Count;)
        {
            Component component = o.Components[i];
            component.End();
            i = NextIndex(component, i, o.Components);
        }

        EndChildren(o, ended);
    }

    /// <summary>Destroys the children. Hooks may add children meanwhile, or rescue one by moving it to another parent.</summary>
    private static void EndChildren(SceneObject o, List<SceneObject> ended)
    {
        for (int i = 0; i < o.Transform.Children.Count;)
        {
            Transform child = o.Transform.Children[i];
            if (!child.SceneObject.IsEnding)
                End(child.SceneObject, ended);
            i = NextIndex(child, i, o.Transform.Children);
        }
    }

    /// <summary>Returns the next index, or 0 if the visit shifted the list. Restarting is safe because visits are idempotent.</summary>
    private static int NextIndex<T>(T visited, int i, List<T> list) where T : class =>
        i < list.Count && ReferenceEquals(list[i], visited) ? i + 1 : 0;

    private List<SceneObject> RentList() => freeLists.TryPop(out List<SceneObject>? free) ? free : [];

    private void ReturnList(List<SceneObject> list)
    {
        list.Clear();
        freeLists.Push(list);
    }
}
