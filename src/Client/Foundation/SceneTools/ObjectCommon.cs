using Engine.Rendering;
using Engine.Scene;

/// <summary>Help with scene objects. A missing or destroyed object is no error: nothing happens, nothing is found.</summary>
public static partial class ObjectCommon
{
    /// <summary>Switches the object only when that changes something.</summary>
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

    /// <summary>Switches the direct children of that name, and all others the other way.</summary>
    public static void SetChildActive(SceneObject? go, string child, bool active)
    {
        for (int i = 0; go != null && i < go.Transform.ChildCount; i++)
        {
            SceneObject each = go.Transform.Child(i).SceneObject;
            each.Active = each.Name == child ? active : !active;
        }
    }

    /// <summary>An active copy of scale 1 that keeps its place relative to the parent.</summary>
    public static SceneObject? Instantiate(SceneObject? go, SceneObject? parent = null) => Instantiate(go, TransformOf(parent));

    public static SceneObject? Instantiate(SceneObject? go, Transform? parent)
    {
        if (go == null)
            return null;
        SceneObject copy = EngineObject.Clone(go, parent);
        Show(copy);
        return copy;
    }

    public static T? Instantiate<T>(T? component, SceneObject? parent) where T : Component => Instantiate(component, TransformOf(parent));

    public static T? Instantiate<T>(T? component, Transform? parent) where T : Component
    {
        if (component == null)
            return null;
        T copy = EngineObject.Clone(component, parent);
        Show(copy.SceneObject);
        return copy;
    }

    public static bool InScene(SceneObject? sceneObject) => sceneObject != null && !string.IsNullOrEmpty(sceneObject.SceneName);

    /// <summary>What stands at a path such as "a/b" below the object; without a path the object itself.</summary>
    public static SceneObject? GetChild(SceneObject? go, string? name, bool includeSelf = false) =>
        go == null || string.IsNullOrEmpty(name) ? go : ObjectOf(GetTransChild(go.Transform, name, includeSelf));

    /// <summary>The same for transforms, but nothing without a path.</summary>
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

    /// <summary>The nearest object above with that name.</summary>
    public static SceneObject? GetParentSceneObject(SceneObject? childObj, string? name)
    {
        Transform? above = childObj == null ? null : childObj.Transform.Parent;
        while (above != null && above.Name != name)
            above = above.Parent;
        return ObjectOf(above);
    }

    /// <summary>A descendant on a way through active objects only, where several may have the same name.</summary>
    public static SceneObject? FindActive(SceneObject? root, string? path)
    {
        if (root == null || !root.ActiveInTree || string.IsNullOrEmpty(path))
            return null;
        Transform? first = root.Transform.Find(path);
        return first != null && first.SceneObject.ActiveInTree ? first.SceneObject : ObjectOf(FindActive(root.Transform, path));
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

    /// <summary>Back to the parent's place, unturned and of scale 1.</summary>
    public static void RevertTransform(Transform? trans)
    {
        if (trans == null)
            return;
        trans.LocalScale = Vector3.One;
        trans.LocalPosition = Vector3.Zero;
        trans.LocalRotation = Quaternion.Identity;
    }

    /// <summary>Sets the layer of a whole tree; false without one.</summary>
    public static bool SetObjAllChildLayer(SceneObject? parentObj, int layer)
    {
        SetObjectAndChildrenLayer(parentObj, layer);
        return parentObj != null;
    }

    public static void SetObjectAndChildrenLayer(SceneObject? gObj, int layer)
    {
        if (gObj != null)
            SetObjLayer(gObj.Transform, layer, true);
    }

    public static void SetObjLayer(Transform? tran, int layer, bool recursively)
    {
        if (tran == null)
            return;
        tran.SceneObject.Layer = layer;
        for (int i = 0; recursively && i < tran.ChildCount; i++)
            SetObjLayer(tran.Child(i), layer, true);
    }

    /// <summary>Destroys all that stands below, at once and the deepest first.</summary>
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

    /// <summary>Appends the renderers of a tree that have a material.</summary>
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

    /// <summary>The names from the top of the tree down: "a/b/c".</summary>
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

    private static Transform? TransformOf(SceneObject? o) => o == null ? null : o.Transform;

    private static SceneObject? ObjectOf(Transform? transform) => transform == null ? null : transform.SceneObject;
}
