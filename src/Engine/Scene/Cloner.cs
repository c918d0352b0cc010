namespace Engine.Scene;

/// <summary>Clones an object hierarchy in three passes: create the objects and components, copy their stored values, run the lifecycle hooks.</summary>
internal static class Cloner
{
    public static T Clone<T>(T original, Transform? parent, (Vector3 Position, Quaternion Rotation)? pose) where T : EngineObject
    {
        if (!EngineObject.IsAlive(original))
            throw new ArgumentNullException(nameof(original), "The original is null or destroyed.");
        parent?.ThrowIfDestroyed();
        SceneObject? source = original as SceneObject ?? (original as Component)?.SceneObject;
        if (source is null)
            return (T)original.CopyAsset();

        var clone = new SceneObject(source.Name + "(Clone)", null, isTemplate: false, isHeld: true);
        T result;
        try
        {
            Copy(source, clone);
            CopyValues(source);
            result = (T)original.Copy!;
        }
        catch
        {
            clone.Remove();
            throw;
        }
        finally
        {
            ClearCopyLinks(source);
        }

        if (parent is not null)
            clone.Transform.SetParent(parent, keepWorld: false);
        if (pose is var (position, rotation))
        {
            clone.Transform.Position = position;
            clone.Transform.Rotation = rotation;
        }

        clone.ReleaseHold();
        return result;
    }

    private static void Copy(SceneObject source, SceneObject copy)
    {
        copy.Layer = source.Layer;
        copy.Tag = source.Tag;
        copy.SetActiveQuietly(source.OwnActive);
        source.Copy = copy;
        Transform from = source.Transform, to = copy.Transform;
        from.Copy = to;
        var (position, rotation, scale) = from.OwnPose;
        to.SetLocalPoseQuietly(position, rotation, scale);

        int matched = 1;
        foreach (Component component in source.Components)
        {
            if (component is Transform || component.IsPendingDestroy)
                continue;
            ComponentKind kind = ComponentKind.Of(component.GetType());
            // Reuse a component that another one added as a dependency, as a UI graphic does with its rectangle.
            Component twin = copy.Components.Count > matched && FindAutoAdded(source, component, copy) is { } existing ? existing : copy.Attach(kind.Make());
            twin.SetEnabledQuietly(component.Enabled);
            component.Copy = twin;
            matched++;
        }

        foreach (Transform child in from.Children)
        {
            if (!child.IsPendingDestroy)
                Copy(child.SceneObject, new SceneObject(child.Name, to, isTemplate: false, isHeld: false));
        }
    }

    private static Component? FindAutoAdded(SceneObject source, Component component, SceneObject copy)
    {
        foreach (Component candidate in copy.Components)
        {
            if (candidate.GetType() == component.GetType() && !source.Components.Exists(other => ReferenceEquals(other.Copy, candidate)))
                return candidate;
        }

        return null;
    }

    private static void CopyValues(SceneObject source)
    {
        foreach (Component component in source.Components)
        {
            if (component is not Transform && component.Copy is { } copy)
                StoredPlan.Of(component.GetType()).Copy(component, copy);
        }

        foreach (Transform child in source.Transform.Children)
        {
            if (child.SceneObject.Copy is not null)
                CopyValues(child.SceneObject);
        }
    }

    private static void ClearCopyLinks(SceneObject source)
    {
        source.Copy = null;
        foreach (Component component in source.Components)
            component.Copy = null;
        foreach (Transform child in source.Transform.Children)
            ClearCopyLinks(child.SceneObject);
    }
}
