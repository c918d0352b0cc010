using System.Runtime.InteropServices;
using Engine.Scene;
using Jitter2.Collision;

namespace Engine.Physics;

/// <summary>The active 3D colliders in a broad-phase tree; runs raycasts and trigger detection.</summary>
internal sealed class CollisionWorld3D
{
    private readonly SceneTree scene;
    private readonly CreationList<Shape3D> shapes = new();
    private readonly DynamicTree tree = new(static (_, _) => false);
    private readonly DynamicTree.RayCastFilterPre layerFilter;
    private readonly List<IDynamicTreeProxy> near = [];
    private List<TriggerPair> inside = [], insideBefore = [];
    private LayerSet queryLayers = LayerSet.All;
    private int seenMoves = -1, triggers;
    private bool isChanged, isSearched = true;

    public CollisionWorld3D(SceneTree scene)
    {
        this.scene = scene;
        layerFilter = proxy => ((Body3D)proxy).Shape.OrNull() is { } shape && queryLayers.Has(shape.SceneObject.Layer);
    }

    /// <summary>Records that a shape's properties have changed, so that the next query refreshes the tree.</summary>
    public void NoteChange() => isChanged = true;

    public void Add(Shape3D shape)
    {
        shapes.Add(shape);
        isChanged = shape.IsStale = true;
    }

    public void Remove(Shape3D shape)
    {
        shapes.Remove(shape);
        isChanged = true;
        if (shape.Body is { IsListed: true } body)
        {
            tree.RemoveProxy(body);
            body.IsListed = false;
        }
    }

    public bool Cast(Vector3 origin, Vector3 direction, float length, LayerSet layers, out Hit hit)
    {
        hit = default;
        float size = direction.Length();
        if (!(size > 0) || !float.IsFinite(size) || !(length > 0) || !Numbers.IsFinite(origin))
            return false;
        Refresh();
        direction /= size;
        queryLayers = layers;
        if (!tree.RayCast(origin, direction, length, layerFilter, null, out IDynamicTreeProxy? proxy, out var normal, out float distance))
            return false;
        hit = new Hit { Point = origin + direction * distance, Normal = Vector3.Normalize(normal), Distance = distance, Shape = ((Body3D)proxy!).Shape };
        return true;
    }

    /// <summary>Raises enter and leave events for the trigger overlaps that changed since the previous frame.</summary>
    public void RunTriggers()
    {
        if (!isChanged && triggers == 0 && inside.Count == 0)
            return;
        Refresh();
        if (isSearched)
            return;
        isSearched = true;
        (inside, insideBefore) = (insideBefore, inside);
        inside.Clear();
        for (int i = 0; i < shapes.Count; i++)
        {
            if (shapes[i] is { IsTrigger: true, Body: { IsListed: true } body })
                Search(body);
        }

        NotifyLeft();
        // Scene changes made by listeners are picked up in the next frame.
        foreach (ref TriggerPair pair in CollectionsMarshal.AsSpan(inside))
            pair.Enter();
    }

    /// <summary>Ends the overlaps of the previous frame that don't continue. Both lists are sorted.</summary>
    private void NotifyLeft()
    {
        int i = 0;
        foreach (ref readonly TriggerPair earlier in CollectionsMarshal.AsSpan(insideBefore))
        {
            while (i < inside.Count && inside[i].CompareTo(earlier) < 0)
                i++;
            if (i < inside.Count && inside[i].CompareTo(earlier) == 0 && inside[i].Continues(earlier))
                inside[i] = earlier;
            else
                earlier.Leave();
        }

        insideBefore.Clear();
    }

    /// <summary>Updates the broad-phase tree for the shapes that have moved or changed.</summary>
    private void Refresh()
    {
        if (!isChanged && seenMoves == scene.Moves)
            return;
        isChanged = isSearched = false;
        triggers = 0;
        for (int i = 0; i < shapes.Count; i++)
        {
            if (shapes[i] is not { } shape)
                continue;
            if (shape.IsTrigger)
                triggers++;
            Body3D body = shape.Body ??= new(shape);
            if (!body.Refresh(shape.IsStale))
                continue;
            shape.IsStale = false;
            if (body.IsListed && body.IsFinite)
                tree.Update(body);
            else if (body.IsFinite)
                tree.AddProxy(body, active: false);
            else if (body.IsListed)
                tree.RemoveProxy(body);
            body.IsListed = body.IsFinite;
        }

        shapes.Compact();
        // Reading the matrices above re-armed the transforms, so the next move increments Moves again.
        seenMoves = scene.Moves;
    }

    private void Search(Body3D trigger)
    {
        near.Clear();
        tree.Query(near, trigger.WorldBoundingBox);
        int first = inside.Count;
        foreach (IDynamicTreeProxy proxy in near)
        {
            var other = (Body3D)proxy;
            // Report an overlap of two triggers only once, from the older one.
            if (other == trigger || other.Shape.IsTrigger && other.Shape.InstanceId < trigger.Shape.InstanceId || !trigger.Overlaps(other))
                continue;
            inside.Add(new(trigger.Shape, other.Shape));
        }

        inside.Sort(first, inside.Count - first, null);
    }
}
