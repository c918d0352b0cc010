using Engine.Rendering;
using Engine.Scene;

/// <summary>Null-safe scene object helpers: for a null or destroyed object they do nothing or return null.</summary>
public static partial class ObjectCommon
{
    /// <summary>Sets the active state only when it differs.</summary>
    public static void SetActive(SceneObject? gobj, bool active)
    {
        if (gobj != null && gobj.Active != active)
            gobj.Active = active;
    }

    public static void SetObjActive(SceneObject? go, bool active)
    {
        if (go != null)
            go.Active = active;
    }

    /// <summary>Sets the direct children of that name to <paramref name="active"/> and all other children to the opposite.</summary>
    public static void SetChildActive(SceneObject? go, string child, bool active)
    {
        for (int i = 0; go != null && i < go.Transform.ChildCount; i++)
        {
            SceneObject each = go.Transform.Child(i).SceneObject;
            each.Active = each.Name == child ? active : !active;
        }
    }

    /// <summary>Creates an active clone with scale 1 and the original's local position. The caller destroys it.</summary>
    public static SceneObject? Instantiate(SceneObject? go, SceneObject? parent = null) => Instantiate(go, parent.OrNull()?.Transform);

    public static SceneObject? Instantiate(SceneObject? go, Transform? parent)
    {
        if (go == null)
            return null;
        SceneObject copy = EngineObject.Clone(go, parent);
        Show(copy);
        return copy;
    }

    public static T? Instantiate<T>(T? component, SceneObject? parent) where T : Component => Instantiate(component, parent.OrNull()?.Transform);

    public static T? Instantiate<T>(T? component, Transform? parent) where T : Component
    {
        if (component == null)
            return null;
        T copy = EngineObject.Clone(component, parent);
        Show(copy.SceneObject);
        return copy;
    }

    public static bool InScene(SceneObject? sceneObject) => sceneObject != null && !string.IsNullOrEmpty(sceneObject.SceneName);

    /// <summary>Finds the descendant at a path such as "a/b"; an empty path returns the object itself.</summary>
    public static SceneObject? GetChild(SceneObject? go, string? name, bool includeSelf = false) =>
        go == null || string.IsNullOrEmpty(name) ? go : GetTransChild(go.Transform, name, includeSelf).OrNull()?.SceneObject;

    /// <summary>Finds the descendant transform at a path such as "a/b"; an empty path returns null.</summary>
    public static Transform? GetTransChild(Transform? trans, string? name, bool includeSelf = false)
    {
        if (trans == null || string.IsNullOrEmpty(name))
            return null;
        return includeSelf && trans.Name == name ? trans : trans.Find(name);
    }

    public static SceneObject? GetDirectChild(SceneObject? go, string? name)
    {
        for (int i = 0; go != null && i < go.Transform.ChildCount; i++)
        {
            Transform child = go.Transform.Child(i);
            if (child != null && child.Name == name)
                return child.SceneObject;
        }

        return null;
    }

    /// <summary>The nearest ancestor with that name, or null.</summary>
    public static SceneObject? GetParentSceneObject(SceneObject? childObj, string? name)
    {
        Transform? above = childObj.OrNull()?.Transform.Parent;
        while (above != null && above.Name != name)
            above = above.Parent;
        return above.OrNull()?.SceneObject;
    }

    /// <summary>Finds a descendant by a path through active objects only, trying every sibling of the same name.</summary>
    public static SceneObject? FindActive(SceneObject? root, string? path)
    {
        if (root == null || !root.ActiveInTree || string.IsNullOrEmpty(path))
            return null;
        Transform? first = root.Transform.Find(path);
        return first != null && first.SceneObject.ActiveInTree ? first.SceneObject : FindActive(root.Transform, path).OrNull()?.SceneObject;
    }

    public static void SetPositionX(Transform? transform, float newValue)
    {
        if (transform != null)
            transform.Position = transform.Position with { X = newValue };
    }

    public static void SetPositionY(Transform? transform, float newValue)
    {
        if (transform != null)
            transform.Position = transform.Position with { Y = newValue };
    }

    public static void SetPositionZ(Transform? transform, float newValue)
    {
        if (transform != null)
            transform.Position = transform.Position with { Z = newValue };
    }

    public static void SetLocalPositionX(Transform? transform, float newValue)
    {
        if (transform != null)
            transform.LocalPosition = transform.LocalPosition with { X = newValue };
    }

    public static void SetLocalPositionZ(Transform? transform, float newValue)
    {
        if (transform != null)
            transform.LocalPosition = transform.LocalPosition with { Z = newValue };
    }

    /// <summary>Resets the local position, rotation and scale.</summary>
    public static void RevertTransform(Transform? trans)
    {
        if (trans == null)
            return;
        trans.LocalScale = Vector3.One;
        trans.LocalPosition = Vector3.Zero;
        trans.LocalRotation = Quaternion.Identity;
    }

    /// <summary>Sets the layer of an object and all its descendants; false when the object is null.</summary>
    public static bool SetObjAllChildLayer(SceneObject? parentObj, int layer)
    {
        SetObjectAndChildrenLayer(parentObj, layer);
        return parentObj != null;
    }

    public static void SetObjectAndChildrenLayer(SceneObject? gObj, int layer)
    {
        if (gObj != null)
            SetObjLayer(gObj.Transform, layer, recursively: true);
    }

    public static void SetObjLayer(Transform? tran, int layer, bool recursively)
    {
        if (tran == null)
            return;
        tran.SceneObject.Layer = layer;
        for (int i = 0; recursively && i < tran.ChildCount; i++)
            SetObjLayer(tran.Child(i), layer, recursively: true);
    }

    /// <summary>Destroys all descendants immediately, deepest first.</summary>
    public static void DestoryChildren(SceneObject? gobj)
    {
        if (gobj == null)
            return;
        var children = new SceneObject[gobj.Transform.ChildCount];
        for (int i = 0; i < children.Length; i++)
        {
            children[i] = gobj.Transform.Child(i).SceneObject;
            DestoryChildren(children[i]);
        }

        gobj.Transform.ReleaseChildren();
        foreach (SceneObject child in children)
        {
            SetObjActive(child, false);
            EngineObject.DestroyNow(child);
        }
    }

    /// <summary>Appends the renderers in a hierarchy that have a material, including inactive ones.</summary>
    public static void GetRenderComponent(SceneObject? obj, [NotNullIfNotNull(nameof(obj))] ref List<Renderer>? list)
    {
        if (obj == null)
            return;
        list ??= [];
        foreach (Renderer renderer in obj.GetAllBelow<Renderer>(inactive: true))
        {
            if (renderer.SharedMaterial != null)
                list.Add(renderer);
        }
    }

    /// <summary>The transform's path from the scene root, as "a/b/c".</summary>
    public static string GetTransFullName(Transform? trans) => trans == null ? "tran is null" : CommonUtils.GetFullPath(trans.SceneObject);

    private static void Show(SceneObject copy)
    {
        copy.Active = true;
        copy.Transform.LocalScale = Vector3.One;
    }

    private static Transform? FindActive(Transform from, ReadOnlySpan<char> path)
    {
        int end = path.IndexOf('/');
        ReadOnlySpan<char> name = end < 0 ? path : path[..end];
        for (int i = 0; i < from.ChildCount; i++)
        {
            Transform child = from.Child(i);
            if (child == null || !child.SceneObject.ActiveInTree || !name.SequenceEqual(child.Name))
                continue;
            if ((end < 0 ? child : FindActive(child, path[(end + 1)..])) is { } found)
                return found;
        }

        return null;
    }
}
