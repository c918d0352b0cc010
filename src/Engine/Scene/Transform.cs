using Engine.Application;

namespace Engine.Scene;

/// <summary>An object's position, rotation and scale, and its links to its parent and children.</summary>
[OnePerObject]
public sealed class Transform : Component
{
    private static readonly List<Transform> none = [];

    private static long linkCount;

    private List<Transform> children = none;
    private Transform? parent;
    private Vector3 localPosition, localScale = Vector3.One;
    private Quaternion localRotation = Quaternion.Identity;
    private Matrix4 localToWorld, worldToLocal;
    private bool isStale = true, isInverseStale = true, changed = true, hasRefused;

    // True while this transform and all its descendants are already marked dirty, so that MarkMoved can skip the traversal.
    private bool isAllMarked;

    /// <summary>The position in world space.</summary>
    public Vector3 Position
    {
        get => LocalToWorld.Position;
        set => LocalPosition = parent is null ? value : parent.ToLocal(value);
    }

    /// <summary>The position relative to the parent.</summary>
    public Vector3 LocalPosition
    {
        get
        {
            ThrowIfDestroyed();
            return Placement?.LocalPosition ?? localPosition;
        }
        set
        {
            ThrowIfDestroyed();
            if (!Accepts(Numbers.IsFinite(value)))
                return;
            if (Placement is { } placement)
                placement.LocalPosition = value;
            else
                localPosition = value;
            MarkMoved();
        }
    }

    /// <summary>The rotation in world space.</summary>
    public Quaternion Rotation
    {
        get
        {
            ThrowIfDestroyed();
            Quaternion rotation = LocalRotation;
            for (Transform? above = parent; above is not null; above = above.parent)
                rotation = OrIdentity(above.LocalRotation) * Mirror(rotation, above.LocalScale);
            return rotation;
        }
        set => LocalRotation = RotationWithin(parent, value);
    }

    /// <summary>The rotation relative to the parent. It is stored as a unit quaternion.</summary>
    public Quaternion LocalRotation
    {
        get
        {
            ThrowIfDestroyed();
            return Placement?.RotationFor(localRotation) ?? localRotation;
        }
        set
        {
            ThrowIfDestroyed();
            if (!Accepts(Numbers.IsFinite(value)))
                return;
            localRotation = Rotations.ToUnit(value);
            MarkMoved();
        }
    }

    /// <summary>The world rotation as Euler angles in degrees.</summary>
    public Vector3 Angles
    {
        get => Rotations.ToEuler(Rotation);
        set => Rotation = Rotations.FromEuler(value);
    }

    /// <summary>The rotation relative to the parent as Euler angles in degrees.</summary>
    public Vector3 LocalAngles
    {
        get => Rotations.ToEuler(LocalRotation);
        set => LocalRotation = Rotations.FromEuler(value);
    }

    /// <summary>The scale relative to the parent.</summary>
    public Vector3 LocalScale
    {
        get
        {
            ThrowIfDestroyed();
            return Placement?.ScaleFor(localScale) ?? localScale;
        }
        set
        {
            ThrowIfDestroyed();
            if (!Accepts(Numbers.IsFinite(value)))
                return;
            localScale = value;
            MarkMoved();
        }
    }

    /// <summary>The product of this transform's and its ancestors' local scales; ignores the skew that rotated parents cause.</summary>
    public Vector3 WorldScale
    {
        get
        {
            ThrowIfDestroyed();
            Vector3 scale = LocalScale;
            for (Transform? above = parent; above is not null; above = above.parent)
                scale *= above.LocalScale;
            return scale;
        }
    }

    /// <summary>The +z axis turned by <see cref="Rotation"/>.</summary>
    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Rotations.Look(value, Vector3.UnitY);
    }

    /// <summary>The +x axis turned by <see cref="Rotation"/>.</summary>
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    /// <summary>The +y axis turned by <see cref="Rotation"/>.</summary>
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    /// <summary>The matrix from local space to world space.</summary>
    public Matrix4 LocalToWorld
    {
        get
        {
            ThrowIfDestroyed();
            if (isStale)
            {
                Matrix4 local = Matrix4.Place(LocalPosition, LocalRotation, LocalScale);
                localToWorld = parent is null ? local : parent.LocalToWorld * local;
                isStale = isAllMarked = false;
                isInverseStale = true;
            }

            return localToWorld;
        }
    }

    /// <summary>The matrix from world space to local space. With a scale of 0, it maps a point as if it lay in the flat object.</summary>
    public Matrix4 WorldToLocal
    {
        get
        {
            Matrix4 there = LocalToWorld;
            if (isInverseStale)
            {
                worldToLocal = there.IsFlat ? InverseOfFlat() : there.Inverse;
                isInverseStale = false;
            }

            return worldToLocal;
        }
    }

    /// <summary>Set to true whenever this transform or an ancestor moves. The engine never resets it; the caller does.</summary>
    public bool Changed
    {
        get => changed;
        set
        {
            changed = value;
            if (!value)
                ExpectMoves();
        }
    }

    /// <summary>The parent transform; null for a root.</summary>
    public Transform? Parent
    {
        get
        {
            ThrowIfDestroyed();
            return parent;
        }
    }

    /// <summary>The topmost ancestor, or this transform if it has no parent.</summary>
    public Transform Root
    {
        get
        {
            ThrowIfDestroyed();
            Transform root = this;
            while (root.parent is { } above)
                root = above;
            return root;
        }
    }

    /// <summary>The number of direct children.</summary>
    public int ChildCount
    {
        get
        {
            ThrowIfDestroyed();
            return children.Count;
        }
    }

    /// <summary>The index among the siblings; always 0 for a root. Setting it reorders the siblings and clamps the value.</summary>
    public int ChildIndex
    {
        get => Parent is { } above ? above.children.IndexOf(this) : 0;
        set
        {
            if (Parent is not { } above)
                return;
            above.children.Remove(this);
            above.children.Insert(Math.Clamp(value, 0, above.children.Count), this);
            above.SceneObject.Tree.MarkStructureChanged();
        }
    }

    /// <summary>Returns the direct child at an index; throws if the index is out of range.</summary>
    public Transform Child(int i)
    {
        ThrowIfDestroyed();
        return children[i];
    }

    /// <summary>Transforms a point from local space to world space.</summary>
    public Vector3 ToWorld(Vector3 p) => LocalToWorld.Point(p);

    /// <summary>Transforms a point from world space to local space.</summary>
    public Vector3 ToLocal(Vector3 p) => WorldToLocal.Point(p);

    /// <summary>Rotates the transform so that <see cref="Forward"/> points at a world position.</summary>
    public void LookAt(Vector3 point) => Forward = point - Position;

    /// <summary>Changes the parent; null makes this a root. Keeps the world pose if <paramref name="keepWorld"/> is true, else the local pose.</summary>
    /// <exception cref="ArgumentException">The new parent is this transform or one of its descendants.</exception>
    public void SetParent(Transform? parent, bool keepWorld)
    {
        ThrowIfDestroyed();
        parent?.ThrowIfDestroyed();
        if (ReferenceEquals(parent, this.parent))
            return;
        if (parent?.IsWithin(this) == true)
            throw new ArgumentException($"\"{Name}\" can't be a child of itself or of one of its descendants.", nameof(parent));

        var (place, rotation, scale) = keepWorld ? (LocalToWorld, Rotation, WorldScale) : default;
        bool isStretched = keepWorld && (IsStretched(this.parent) || IsStretched(parent));
        Link(parent);
        if (keepWorld)
        {
            Rotation = rotation;
            LocalScale = SafeDivide(scale, parent?.WorldScale ?? Vector3.One);
            if (isStretched)
                KeepShape(place);
            Position = place.Position;
        }

        MarkMoved();
        SceneObject.ParentChanged();
    }

    /// <summary>Makes all direct children roots, keeping their world poses.</summary>
    public void ReleaseChildren()
    {
        ThrowIfDestroyed();
        while (children.Count > 0)
            children[^1].SetParent(null, keepWorld: true);
    }

    /// <summary>Finds a descendant, active or not, by a path of names such as "a/b"; null if there is none. An empty path returns this transform.</summary>
    public Transform? Find(string path)
    {
        ArgumentNullException.ThrowIfNull(path);
        ThrowIfDestroyed();
        Transform? found = this;
        if (path.Length == 0)
            return found;
        foreach (Range part in path.AsSpan().Split('/'))
        {
            found = found.ChildNamed(path.AsSpan(part));
            if (found is null)
                return null;
        }

        return found;
    }

    /// <summary>Overrides the local pose when set, as a UI rectangle does.</summary>
    internal IPlacement? Placement { get; set; }

    /// <summary>The stored local position, ignoring <see cref="Placement"/>.</summary>
    internal ref Vector3 OwnPosition => ref localPosition;

    internal List<Transform> Children => children;

    /// <summary>A sequence number that increases each time a transform is given a parent.</summary>
    internal long LinkOrder { get; private set; }

    internal void SetLocalPoseQuietly(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        localPosition = position;
        localRotation = Rotations.ToUnit(rotation);
        localScale = scale;
    }

    internal (Vector3 Position, Quaternion Rotation, Vector3 Scale) OwnPose => (localPosition, localRotation, localScale);

    /// <summary>The local rotation that a child of <paramref name="parent"/> needs for a rotation in world space.</summary>
    internal static Quaternion RotationWithin(Transform? parent, Quaternion world)
    {
        if (parent is null)
            return world;
        Vector3 signs = Vector3.One;
        for (Transform? above = parent; above is not null; above = above.parent)
            signs *= Vector3.CopySign(Vector3.One, above.LocalScale);
        return Mirror(Quaternion.Inverse(OrIdentity(parent.Rotation)) * world, signs);
    }

    /// <summary>Divides two scales. Where the divisor is 0, any quotient would do, and the dividend still fits once the parent is scaled up.</summary>
    internal static Vector3 SafeDivide(Vector3 dividend, Vector3 divisor) =>
        dividend / Vector3.ConditionalSelect(Vector3.Equals(divisor, default), Vector3.One, divisor);

    /// <summary>Refuses NaN and infinity, which the usual relative changes could never correct again.</summary>
    internal bool Accepts(bool isFinite)
    {
        // Logged once, because a script may set such a value in every frame.
        if (!isFinite && !hasRefused)
        {
            hasRefused = true;
            Log.Warning($"\"{Name}\" keeps its pose and size whenever a new value is NaN or infinite, often after a division by 0.", this);
        }

        return isFinite;
    }

    /// <summary>Whether this transform is <paramref name="other"/> or one of its descendants.</summary>
    internal bool IsWithin(Transform other)
    {
        Transform? t = this;
        while (t is not null && !ReferenceEquals(t, other))
            t = t.parent;
        return t is not null;
    }

    /// <summary>Updates the parent and child links only; the pose and the active state are left to the caller.</summary>
    internal void Link(Transform? parent)
    {
        if (this.parent is not null)
            Unlink();
        this.parent = parent;
        if (parent is null)
            return;
        if (ReferenceEquals(parent.children, none))
            parent.children = [];
        parent.children.Add(this);
        LinkOrder = ++linkCount;
        parent.ExpectMoves();
    }

    /// <summary>Unlinks a destroyed transform from a parent or children that survive it.</summary>
    internal void UnlinkFromSurvivors()
    {
        if (parent is { IsRemoved: false })
            Unlink();
        foreach (Transform child in children)
        {
            if (!child.IsRemoved)
                child.parent = null;
        }
    }

    /// <summary>Marks the cached matrices of this transform and its descendants dirty.</summary>
    internal void MarkMoved()
    {
        if (isAllMarked)
            return;
        isStale = changed = isAllMarked = true;
        Owner!.Tree.MarkTransformMoved();
        Placement?.Invalidate();
        foreach (Transform child in children)
            child.MarkMoved();
    }

    /// <summary>Clears the "already dirty" shortcut up the ancestor chain, so that the next move propagates down to this transform.</summary>
    internal void ExpectMoves()
    {
        for (Transform? t = this; t is { isAllMarked: true }; t = t.parent)
            t.isAllMarked = false;
    }

    private void Unlink()
    {
        List<Transform> siblings = parent!.children;
        // Objects often leave in the reverse order of their arrival.
        if (siblings.Count > 0 && ReferenceEquals(siblings[^1], this))
            siblings.RemoveAt(siblings.Count - 1);
        else
            siblings.Remove(this);
    }

    /// <summary>The rotation as it appears from outside of a parent with this scale: a mirrored axis reverses the rotation about the other two.</summary>
    private static Quaternion Mirror(Quaternion rotation, Vector3 scale)
    {
        Vector3 signs = Vector3.CopySign(Vector3.One, scale);
        return new(rotation.X * signs.Y * signs.Z, rotation.Y * signs.X * signs.Z, rotation.Z * signs.X * signs.Y, rotation.W);
    }

    /// <summary>A zero quaternion doesn't rotate, but it can't be multiplied or inverted.</summary>
    private static Quaternion OrIdentity(Quaternion rotation) => rotation == default ? Quaternion.Identity : rotation;

    /// <summary>Whether a child's shape depends on its rotation.</summary>
    private static bool IsStretched(Transform? parent)
    {
        for (Transform? t = parent; t is not null; t = t.parent)
        {
            Vector3 scale = Vector3.Abs(t.LocalScale);
            if (scale != new Vector3(scale.X))
                return true;
        }

        return false;
    }

    /// <summary>
    /// Corrects the scale of an object that is turned by right angles within stretched parents, which stretch its axes in another order than
    /// their own. At other angles they skew it, which no scale can undo.
    /// </summary>
    private void KeepShape(in Matrix4 world)
    {
        const float tolerance = 0.001f;
        if (world.IsFlat || parent?.LocalToWorld.IsFlat == true)
            return;
        Matrix4 unrotated = Matrix4.Place(default, Quaternion.Inverse(LocalRotation), Vector3.One) * (parent?.WorldToLocal ?? Matrix4.Identity) * world;
        Vector3 x = unrotated.TransformVector(Vector3.UnitX), y = unrotated.TransformVector(Vector3.UnitY), z = unrotated.TransformVector(Vector3.UnitZ);
        Vector3 scale = new(x.X, y.Y, z.Z), skew = Vector3.Abs(x) + Vector3.Abs(y) + Vector3.Abs(z) - Vector3.Abs(scale);
        if (skew.Length() <= tolerance * scale.Length())
            LocalScale = scale;
    }

    /// <summary>Inverted level by level, so that only the axes with a scale of 0 are lost.</summary>
    private Matrix4 InverseOfFlat()
    {
        Matrix4 inverse = Matrix4.InverseOfPlace(LocalPosition, OrIdentity(LocalRotation), LocalScale);
        return parent is null ? inverse : inverse * parent.WorldToLocal;
    }

    private Transform? ChildNamed(ReadOnlySpan<char> name)
    {
        foreach (Transform child in children)
        {
            if (!child.IsPendingDestroy && name.SequenceEqual(child.Name))
                return child;
        }

        return null;
    }
}

/// <summary>Computes a transform's local pose in place of its stored one, as a UI rectangle does.</summary>
internal interface IPlacement
{
    /// <summary>The local position, computed on demand.</summary>
    Vector3 LocalPosition { get; set; }

    /// <summary>Returns the effective local rotation, given the stored one.</summary>
    Quaternion RotationFor(Quaternion own);

    /// <summary>Returns the effective local scale, given the stored one.</summary>
    Vector3 ScaleFor(Vector3 own);

    /// <summary>Called when the transform or one of its ancestors has moved.</summary>
    void Invalidate();
}
