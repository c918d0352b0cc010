using Engine.Application;

namespace Engine.Scene;

/// <summary>Tracks all objects and components of the scene, runs their per-frame hooks and defers destruction to the end of the frame.</summary>
internal sealed class SceneTree(Clocks clocks)
{
    // Destroy hooks that keep creating new objects would otherwise block shutdown forever.
    private const int MaxShutdownRounds = 100;

    private readonly CreationList<Component> components = new();
    private readonly CreationList<StageBehaviour> frames = new(), lateFrames = new();
    private readonly List<(Predicate<Component> IsWanted, CreationList<Component> Found)> watched = [];
    // Leases, because an object that has been returned to its pool by then must not be destroyed.
    private readonly List<(Lease<EngineObject> Value, double Due)> delayed = [];
    private List<StageBehaviour> starting = [], startingNow = [];
    private List<EngineObject> pendingDestroys = [], removing = [];

    public CreationList<SceneObject> Objects { get; } = new();

    public Lifecycle Lifecycle => field ??= new(this);

    public string SceneName { get; set; } = "Start";

    /// <summary>Incremented when an object or component is added or removed, or an object changes its parent, active state or layer.</summary>
    public int StructureVersion { get; private set; }

    /// <summary>Incremented when a transform moves after its world pose has been read.</summary>
    public int Moves { get; private set; }

    public void MarkStructureChanged() => StructureVersion++;

    public void MarkTransformMoved() => Moves++;

    /// <summary>Returns a live list of the components that match the predicate. Call it while the scene is empty: existing ones are not added.</summary>
    public CreationList<Component> Watch(Predicate<Component> isWanted)
    {
        watched.Add((isWanted, new()));
        return watched[^1].Found;
    }

    public void Enter(Component component)
    {
        components.Add(component);
        foreach (var (isWanted, found) in watched)
        {
            if (isWanted(component))
                found.Add(component);
        }

        if (component is not StageBehaviour behaviour)
            return;
        ComponentKind kind = ComponentKind.Of(component.GetType());
        if (kind.HasFrame)
            frames.Add(behaviour);
        if (kind.HasLateFrame)
            lateFrames.Add(behaviour);
    }

    /// <summary>Unregisters a component without destroying it.</summary>
    public void Withdraw(Component component)
    {
        components.Remove(component);
        foreach (var (isWanted, found) in watched)
        {
            if (isWanted(component))
                found.Remove(component);
        }

        if (component is not StageBehaviour behaviour)
            return;
        ComponentKind kind = ComponentKind.Of(component.GetType());
        if (kind.HasFrame)
            frames.Remove(behaviour);
        if (kind.HasLateFrame)
            lateFrames.Remove(behaviour);
    }

    public void Leave(Component component)
    {
        Withdraw(component);
        component.Remove();
    }

    public void StartLater(StageBehaviour behaviour) => starting.Add(behaviour);

    public SceneObject? Find(string name)
    {
        for (int i = 0; i < Objects.Count; i++)
        {
            if (Objects[i].OrNull() is { ActiveInTree: true } o && o.Name == name)
                return o;
        }

        return null;
    }

    public T? FindFirst<T>(bool inactive) where T : class
    {
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is T found && IsListed(components[i]!, inactive))
                return found;
        }

        return null;
    }

    public T[] FindAll<T>(bool inactive) where T : class
    {
        var all = new List<T>();
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is T found && IsListed(components[i]!, inactive))
                all.Add(found);
        }

        return [.. all];
    }

    public void RunStarts()
    {
        (starting, startingNow) = (startingNow, starting);
        foreach (StageBehaviour behaviour in startingNow)
        {
            if (!behaviour.IsAwake)
                continue;
            try
            {
                behaviour.Start();
            }
            catch (Exception e)
            {
                Log.Exception(e, behaviour);
            }
        }

        startingNow.Clear();
    }

    public void RunFrames() => frames.Visit(0, static (behaviour, _) =>
    {
        if (behaviour is { IsAwake: true, IsStarted: true })
            behaviour.Frame();
    });

    public void RunLateFrames() => lateFrames.Visit(0, static (behaviour, _) =>
    {
        if (behaviour is { IsAwake: true, IsStarted: true })
            behaviour.LateFrame();
    });

    public void NotifyFocusChanged(bool focused) => components.Visit(focused, static (component, focused) =>
    {
        if (component is StageBehaviour { IsAwake: true } behaviour)
            behaviour.FocusChanged(focused);
    });

    public void Destroy(EngineObject value, float delay)
    {
        if (value is Transform)
        {
            Log.Error($"The transform of \"{value.Name}\" can't be destroyed on its own: destroy its object instead.", value);
            return;
        }

        if (delay > 0)
        {
            delayed.Add((new(value), clocks.Now + delay));
            return;
        }

        value.MarkPendingDestroy();
        pendingDestroys.Add(value);
        // Rendering and UI layout must drop the object now, not at the end of the frame.
        MarkStructureChanged();
    }

    public void DestroyNow(EngineObject value)
    {
        if (value is Transform)
            Log.Error($"The transform of \"{value.Name}\" can't be destroyed on its own: destroy its object instead.", value);
        else if (value is Component component)
            component.Owner?.Remove(component);
        else
            value.Remove();
    }

    /// <summary>Completes this frame's deferred destroys, including any that the destroy hooks request.</summary>
    public void RemovePendingDestroys()
    {
        int kept = 0;
        for (int i = 0; i < delayed.Count; i++)
        {
            if (delayed[i].Value.Value is not { } value)
                continue;
            if (clocks.Now < delayed[i].Due)
                delayed[kept++] = delayed[i];
            else
                Destroy(value, 0);
        }

        delayed.RemoveRange(kept, delayed.Count - kept);

        while (pendingDestroys.Count > 0)
        {
            (pendingDestroys, removing) = (removing, pendingDestroys);
            foreach (EngineObject value in removing)
            {
                if (!value.IsRemoved)
                    DestroyNow(value);
            }

            removing.Clear();
        }

        Objects.Compact();
        components.Compact();
    }

    /// <summary>Destroys the scene's objects; with <paramref name="keptToo"/>, also those kept across scenes.</summary>
    public void Clear(bool keptToo)
    {
        int count = Objects.Count;
        for (int i = 0; i < count; i++)
        {
            if (Objects[i] is { Transform.Parent: null } o && (keptToo || !o.IsKept))
                o.Remove();
        }
    }

    /// <summary>Shuts down the scene: runs every behaviour's quit hook, then destroys all objects.</summary>
    public void Quit()
    {
        components.Visit(0, static (component, _) =>
        {
            if (component is StageBehaviour { WasCreated: true } behaviour)
                behaviour.Quitting();
        });
        for (int round = 0; round < MaxShutdownRounds; round++)
        {
            Clear(keptToo: true);
            Objects.Compact();
            bool isEmpty = true;
            for (int i = 0; i < Objects.Count; i++)
                isEmpty &= Objects[i] is null;
            if (isEmpty)
                return;
        }

        Log.Error("Destroy hooks keep creating objects during shutdown; the remaining ones are not destroyed.");
    }

    private static bool IsListed(Component component, bool inactive) =>
        !component.IsPendingDestroy && (inactive || component.Owner is { ActiveInTree: true });
}
