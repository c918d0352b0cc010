namespace Engine.Scene;

/// <summary>Where an object stands, and what stands below it.</summary>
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
    private bool isStale = true, isInverseStale = true, changed = true;

    // All below, this one included, is stale and changed: a further move needs no walk.
    private bool isAllMarked;

    /// <summary>The place in the world.</summary>
    public Vector3 Position
    {
        get => LocalToWorld.Position;
        set => LocalPosition = parent is null ? value : parent.ToLocal(value);
    }

    /// <summary>The place in the parent.</summary>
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
            if (Placement is { } placement)
                placement.LocalPosition = value;
            else
                localPosition = value;
            MarkMoved();
        }
    }

    /// <summary>The rotation in the world: that of all above, multiplied.</summary>
    public Quaternion Rotation
    {
        get
        {
            ThrowIfDestroyed();
            Quaternion rotation = LocalRotation;
            for (Transform? above = parent; above is not null; above = above.parent)
                rotation = above.LocalRotation * rotation;
            return rotation;
        }
        set => LocalRotation = parent is null ? value : Quaternion.Inverse(parent.Rotation) * value;
    }

    /// <summary>The rotation in the parent.</summary>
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
            localRotation = value;
            MarkMoved();
        }
    }

    /// <summary>The rotation in the world, in degrees.</summary>
    public Vector3 Angles
    {
        get => Rotations.ToEuler(Rotation);
        set => Rotation = Rotations.FromEuler(value);
    }

    /// <summary>The rotation in the parent, in degrees.</summary>
    public Vector3 LocalAngles
    {
        get => Rotations.ToEuler(LocalRotation);
        set => LocalRotation = Rotations.FromEuler(value);
    }

    /// <summary>The size in the parent.</summary>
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
            localScale = value;
            MarkMoved();
        }
    }

    /// <summary>The size in the world: that of all above, multiplied.</summary>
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

    /// <summary>The direction of +z in the world.</summary>
    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Rotations.Look(value, Vector3.UnitY);
    }

    /// <summary>The direction of +x in the world.</summary>
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    /// <summary>The direction of +y in the world.</summary>
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    /// <summary>From here to the world.</summary>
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

    /// <summary>From the world to here.</summary>
    public Matrix4 WorldToLocal
    {
        get
        {
            Matrix4 there = LocalToWorld;
            if (isInverseStale)
            {
                worldToLocal = there.Inverse;
                isInverseStale = false;
            }

            return worldToLocal;
        }
    }

    /// <summary>Whether this or something above it has moved since somebody last set it to false.</summary>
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

    /// <summary>What it stands below; null at the top.</summary>
    public Transform? Parent
    {
        get
        {
            ThrowIfDestroyed();
            return parent;
        }
    }

    /// <summary>The topmost above it, or itself.</summary>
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

    /// <summary>How many stand directly below.</summary>
    public int ChildCount
    {
        get
        {
            ThrowIfDestroyed();
            return children.Count;
        }
    }

    /// <summary>The place among its siblings; 0 at the top of the hierarchy.</summary>
    public int ChildIndex
    {
        get => Parent is { } above ? above.children.IndexOf(this) : 0;
        set
        {
            if (Parent is not { } above)
                return;
            above.children.Remove(this);
            above.children.Insert(Math.Clamp(value, 0, above.children.Count), this);
            above.SceneObject.Tree.NoteShape();
        }
    }

    /// <summary>One that stands directly below.</summary>
    public Transform Child(int i)
    {
        ThrowIfDestroyed();
        return children[i];
    }

    /// <summary>A point from here to the world.</summary>
    public Vector3 ToWorld(Vector3 p) => LocalToWorld.Point(p);

    /// <summary>A point from the world to here.</summary>
    public Vector3 ToLocal(Vector3 p) => WorldToLocal.Point(p);

    /// <summary>Turns +z towards a point.</summary>
    public void LookAt(Vector3 point) => Forward = point - Position;

    /// <summary>Puts it below another one, or at the top; keeps the place in the world, or the one in the parent.</summary>
    public void SetParent(Transform? parent, bool keepWorld)
    {
        ThrowIfDestroyed();
        parent?.ThrowIfDestroyed();
        if (ReferenceEquals(parent, this.parent))
            return;
        if (parent?.IsWithin(this) == true)
            throw new ArgumentException($"\"{Name}\" can't stand below itself.", nameof(parent));

        var (position, rotation, scale) = keepWorld ? (Position, Rotation, WorldScale) : default;
        Link(parent);
        if (keepWorld)
        {
            Vector3 above = parent?.WorldScale ?? Vector3.One;
            localScale = new(Share(scale.X, above.X), Share(scale.Y, above.Y), Share(scale.Z, above.Z));
            Rotation = rotation;
            Position = position;
        }

        MarkMoved();
        SceneObject.ParentChanged();
    }

    /// <summary>Puts all that stand directly below at the top; they keep their places in the world.</summary>
    public void ReleaseChildren()
    {
        ThrowIfDestroyed();
        while (children.Count > 0)
            children[^1].SetParent(null, keepWorld: true);
    }

    /// <summary>Goes down by names: "a/b" is a child b of a child a; "" is the transform itself.</summary>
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

    /// <summary>Who decides where this stands in its parent, if not its own position.</summary>
    internal IPlacement? Placement { get; set; }

    /// <summary>The position as it was set, whatever a placement makes of it.</summary>
    internal ref Vector3 OwnPosition => ref localPosition;

    internal List<Transform> Children => children;

    /// <summary>Higher for transforms that got their parent later.</summary>
    internal long LinkOrder { get; private set; }

    internal void SetLocalPoseQuietly(Vector3 position, Quaternion rotation, Vector3 scale) =>
        (localPosition, localRotation, localScale) = (position, rotation, scale);

    internal (Vector3 Position, Quaternion Rotation, Vector3 Scale) OwnPose => (localPosition, localRotation, localScale);

    /// <summary>Whether it is another one or stands somewhere below it.</summary>
    internal bool IsWithin(Transform other)
    {
        Transform? t = this;
        while (t is not null && !ReferenceEquals(t, other))
            t = t.parent;
        return t is not null;
    }

    /// <summary>Changes only the links of the tree.</summary>
    internal void Link(Transform? parent)
    {
        this.parent?.children.Remove(this);
        this.parent = parent;
        if (parent is null)
            return;
        if (ReferenceEquals(parent.children, none))
            parent.children = [];
        parent.children.Add(this);
        LinkOrder = ++linkCount;
        parent.ExpectMoves();
    }

    /// <summary>Its object is gone: what stays forgets it.</summary>
    internal void CutLoose()
    {
        if (parent is { IsRemoved: false })
            parent.children.Remove(this);
        foreach (Transform child in children)
        {
            if (!child.IsRemoved)
                child.parent = null;
        }
    }

    /// <summary>This and all below stand elsewhere from now on.</summary>
    internal void MarkMoved()
    {
        if (isAllMarked)
            return;
        isStale = changed = isAllMarked = true;
        Owner!.Tree.NoteMove();
        Placement?.Invalidate();
        foreach (Transform child in children)
            child.MarkMoved();
    }

    /// <summary>Something here was read or cleared: the next move must be told down to here.</summary>
    internal void ExpectMoves()
    {
        for (Transform? t = this; t is { isAllMarked: true }; t = t.parent)
            t.isAllMarked = false;
    }

    private static float Share(float whole, float part) => part == 0 ? 0 : whole / part;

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

/// <summary>Decides where a transform stands in its parent, as a rectangle does.</summary>
internal interface IPlacement
{
    /// <summary>The place, worked out when read.</summary>
    Vector3 LocalPosition { get; set; }

    /// <summary>The rotation that counts instead of the transform's own one.</summary>
    Quaternion RotationFor(Quaternion own);

    /// <summary>The scale that counts instead of the transform's own one.</summary>
    Vector3 ScaleFor(Vector3 own);

    /// <summary>The transform or something above it has changed.</summary>
    void Invalidate();
}
