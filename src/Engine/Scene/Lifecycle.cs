using Engine.Application;

namespace Engine.Scene;

/// <summary>Switches objects on and off, and ends them. Hooks run object before children; each runs once, whatever the others do to the tree.</summary>
internal sealed class Lifecycle(SceneTree tree)
{
    // A hook may interrupt a walk with one of its own.
    private readonly Stack<List<SceneObject>> freeLists = new();

    /// <summary>Brings an object and all below in line with their switches, then runs the hooks.</summary>
    public void Refresh(SceneObject top)
    {
        bool on = top.ShouldBeActive;
        if (on == top.ActiveInTree)
            return;
        List<SceneObject> changed = RentList();
        Switch(top, on, changed);
        tree.NoteShape();
        foreach (SceneObject o in changed)
        {
            if (on)
                Wake(o);
            else
                Sleep(o);
        }

        GiveBack(changed);
    }

    /// <summary>Ends an object and all below: the last hooks run while the tree can still be read, then all of it leaves the scene.</summary>
    public void End(SceneObject top)
    {
        top.Doom();
        top.IsHeld = true;
        Refresh(top);
        // A hook may have ended it meanwhile.
        if (top.IsEnding)
            return;
        List<SceneObject> ended = RentList();
        End(top, ended);
        // A late hook may have put something below an object that was over by then.
        for (int seen = 0; seen < ended.Count;)
        {
            seen = ended.Count;
            for (int i = 0; i < seen; i++)
                EndChildren(ended[i], ended);
        }

        foreach (SceneObject o in ended)
            o.Leave();
        foreach (SceneObject o in ended)
            o.CutLoose();
        tree.NoteShape();
        GiveBack(ended);
    }

    private static void Switch(SceneObject o, bool on, List<SceneObject> changed)
    {
        o.ActiveInTree = on;
        changed.Add(o);
        if (!on)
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
        // Hooks may add and remove components, and switch the object off again.
        for (int i = 0; i < o.Components.Count && o.ActiveInTree;)
        {
            Component component = o.Components[i];
            if (component.Wake() is { } error)
                Log.Exception(error, component);
            i = After(component, i, o.Components);
        }
    }

    private static void Sleep(SceneObject o)
    {
        for (int i = 0; i < o.Components.Count && !o.ActiveInTree;)
        {
            Component component = o.Components[i];
            component.Sleep();
            i = After(component, i, o.Components);
        }
    }

    private static void End(SceneObject o, List<SceneObject> ended)
    {
        o.IsEnding = o.IsHeld = true;
        o.Doom();
        ended.Add(o);
        for (int i = 0; i < o.Components.Count;)
        {
            Component component = o.Components[i];
            component.End();
            i = After(component, i, o.Components);
        }

        EndChildren(o, ended);
    }

    /// <summary>A hook may move something out of the tree, which then lives on, or put something in.</summary>
    private static void EndChildren(SceneObject o, List<SceneObject> ended)
    {
        for (int i = 0; i < o.Transform.Children.Count;)
        {
            Transform child = o.Transform.Children[i];
            if (!child.SceneObject.IsEnding)
                End(child.SceneObject, ended);
            i = After(child, i, o.Transform.Children);
        }
    }

    /// <summary>Where a walk goes on whose visits are harmless when repeated: at the start if the last one has changed the list.</summary>
    private static int After<T>(T visited, int i, List<T> list) where T : class =>
        i < list.Count && ReferenceEquals(list[i], visited) ? i + 1 : 0;

    private List<SceneObject> RentList() => freeLists.TryPop(out List<SceneObject>? free) ? free : [];

    private void GiveBack(List<SceneObject> list)
    {
        list.Clear();
        freeLists.Push(list);
    }
}
