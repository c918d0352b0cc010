using Engine.Application;
using Engine.Rendering;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>A UI object's rectangle, anchored in its parent's. Position and size are computed on demand.</summary>
[OnePerObject]
public sealed class UiRectangle : Component, IPlacement
{
    private Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f), anchoredPosition, sizeDifference = new(100);
    private Vector2 size;
    private Matrix4 inCanvas;
    private bool isSizeKnown, isPlaceKnown, isQueued;
    private Rect lastRect;

    /// <summary>The normalized point in the parent to which the lower left corner is anchored.</summary>
    public Vector2 AnchorMin { get => anchorMin; set => Change(ref anchorMin, value); }

    /// <summary>The normalized point in the parent to which the upper right corner is anchored.</summary>
    public Vector2 AnchorMax { get => anchorMax; set => Change(ref anchorMax, value); }

    /// <summary>The normalized point in the rectangle that is its local origin and its centre of rotation and scaling.</summary>
    public Vector2 Pivot { get => pivot; set => Change(ref pivot, value); }

    /// <summary>The pivot's offset from the corresponding point between the anchors.</summary>
    public Vector2 AnchoredPosition { get => anchoredPosition; set => Change(ref anchoredPosition, value); }

    /// <summary>The rectangle's size minus the distance between its anchors.</summary>
    public Vector2 SizeDifference { get => sizeDifference; set => Change(ref sizeDifference, value); }

    /// <summary>The offset of the lower left corner from <see cref="AnchorMin"/>.</summary>
    [NotStored]
    public Vector2 EdgeMin
    {
        get => anchoredPosition - pivot * sizeDifference;
        set => SetEdges(value, EdgeMax);
    }

    /// <summary>The offset of the upper right corner from <see cref="AnchorMax"/>.</summary>
    [NotStored]
    public Vector2 EdgeMax
    {
        get => anchoredPosition + (Vector2.One - pivot) * sizeDifference;
        set => SetEdges(EdgeMin, value);
    }

    /// <summary>The anchored position, with the transform's z.</summary>
    [NotStored]
    public Vector3 AnchoredPosition3
    {
        get => new(anchoredPosition, Transform.OwnPosition.Z);
        set
        {
            if (!Transform.Accepts(Numbers.IsFinite(value)))
                return;
            Transform.OwnPosition.Z = value.Z;
            anchoredPosition = new(value.X, value.Y);
            Transform.MarkMoved();
        }
    }

    /// <summary>The rectangle in local space, whose origin is the pivot.</summary>
    public Rect Rect
    {
        get
        {
            Vector2 size = Size;
            return new(-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y);
        }
    }

    /// <summary>Writes the corners in world space: bottom left, top left, top right, bottom right.</summary>
    public void GetCorners(Vector3[] four)
    {
        ArgumentNullException.ThrowIfNull(four);
        Rect rect = Rect;
        Matrix4 place = Transform.LocalToWorld;
        four[0] = place.Point(new(rect.X, rect.Y, 0));
        four[1] = place.Point(new(rect.X, rect.Y + rect.Height, 0));
        four[2] = place.Point(new(rect.X + rect.Width, rect.Y + rect.Height, 0));
        four[3] = place.Point(new(rect.X + rect.Width, rect.Y, 0));
    }

    /// <summary>Projects a screen position into local space; false if its ray misses the plane. Pass a null camera for an overlay canvas.</summary>
    public bool ScreenToLocal(Vector2 screen, Camera? camera, out Vector2 local)
    {
        local = default;
        Matrix4 place = Transform.LocalToWorld;
        Vector3 normal = Vector3.Normalize(Vector3.Cross(place.TransformVector(Vector3.UnitX), place.TransformVector(Vector3.UnitY)));
        if (!RayThrough(screen, camera).Hits(new Plane(normal, -Vector3.Dot(normal, place.Position)), out float distance))
            return false;
        Vector3 point = place.InverseInPlane.Point(RayThrough(screen, camera).At(distance));
        local = new(point.X, point.Y);
        return true;
    }

    Vector3 IPlacement.LocalPosition
    {
        get
        {
            if (Canvas is { IsRoot: true } canvas)
                return canvas.PositionInParent;
            return new(ReferencePoint + anchoredPosition, Transform.OwnPosition.Z);
        }

        set
        {
            anchoredPosition = new Vector2(value.X, value.Y) - ReferencePoint;
            Transform.OwnPosition.Z = value.Z;
        }
    }

    Quaternion IPlacement.RotationFor(Quaternion own) => Canvas is { IsRoot: true } canvas ? canvas.RotationInParent : own;

    Vector3 IPlacement.ScaleFor(Vector3 own) => Canvas is { IsRoot: true } canvas ? canvas.ScaleInParent : own;

    void IPlacement.Invalidate()
    {
        isSizeKnown = isPlaceKnown = false;
        Moves++;
        QueueSizeCheck();
    }

    /// <summary>The canvas on the same object.</summary>
    internal Canvas? Canvas { get; set; }

    /// <summary>Incremented when this rectangle or an ancestor moves.</summary>
    internal int Moves { get; private set; }

    /// <summary>Gets the object's rectangle, adding one if it has none.</summary>
    internal static UiRectangle Of(SceneObject o) => o.Get<UiRectangle>() ?? o.Add<UiRectangle>();

    /// <summary>The left, bottom, right and top edges in local space.</summary>
    internal Vector4 Edges
    {
        get
        {
            Vector2 size = Size, start = -pivot * size;
            return new(start, start.X + size.X, start.Y + size.Y);
        }
    }

    /// <summary>The axis-aligned bounds in root canvas space.</summary>
    internal Vector4 AreaInCanvas => Areas.TransformBounds(InCanvas, Edges);

    internal Vector2 Size
    {
        get
        {
            if (Canvas is { IsRoot: true } canvas)
                return canvas.Size;
            if (!isSizeKnown)
            {
                size = (anchorMax - anchorMin) * ParentSize + sizeDifference;
                isSizeKnown = true;
                Transform.ExpectMoves();
            }

            return size;
        }
    }

    /// <summary>The matrix from local to root canvas space. It stays exactly the same when only the canvas moves.</summary>
    internal Matrix4 InCanvas
    {
        get
        {
            if (!isPlaceKnown)
            {
                inCanvas = Canvas is { IsRoot: true } ? Matrix4.Identity : PlaceInCanvas(Transform.Parent) * LocalPlace(Transform);
                isPlaceKnown = true;
                Transform.ExpectMoves();
            }

            return inCanvas;
        }
    }

    /// <summary>Sets the size along one axis, whatever the anchors are.</summary>
    internal void SetSize(int axis, float length)
    {
        Vector2 difference = sizeDifference;
        difference[axis] = length - (anchorMax[axis] - anchorMin[axis]) * ParentSize[axis];
        SizeDifference = difference;
    }

    /// <summary>Whether the edges differ from those at the last call.</summary>
    internal bool HasRectChanged()
    {
        isQueued = false;
        // Skip inactive objects; SwitchedOn queues the check again.
        if (Owner is not { ActiveInTree: true })
            return false;
        Rect rect = Rect;
        if (rect == lastRect)
            return false;
        lastRect = rect;
        return true;
    }

    internal override void Attached()
    {
        Transform transform = Transform;
        Vector3 position = transform.OwnPosition;
        anchoredPosition = new(position.X, position.Y);
        transform.OwnPosition = new(0, 0, position.Z);
        transform.Placement = this;
        transform.MarkMoved();
    }

    internal override void SwitchedOn() => QueueSizeCheck();

    internal override void Remove()
    {
        if (Owner.OrNull() is { } owner && ReferenceEquals(owner.Transform.Placement, this))
        {
            Vector3 position = owner.Transform.LocalPosition;
            owner.Transform.Placement = null;
            owner.Transform.LocalPosition = position;
        }

        base.Remove();
    }

    private static Matrix4 PlaceInCanvas(Transform? t) =>
        t is null ? Matrix4.Identity : t.Placement is UiRectangle rectangle ? rectangle.InCanvas : PlaceInCanvas(t.Parent) * LocalPlace(t);

    private static Matrix4 LocalPlace(Transform t) => Matrix4.Place(t.LocalPosition, t.LocalRotation, t.LocalScale);

    private static Ray RayThrough(Vector2 screen, Camera? camera) => camera == null
        ? new Ray(new Vector3(screen, -100_000), Vector3.UnitZ)
        : camera.PointRay(screen / new Vector2(camera.PixelWidth, camera.PixelHeight));

    private Vector2 ParentSize => Transform.Parent?.Placement is UiRectangle parent ? parent.Size : default;

    /// <summary>The origin of <see cref="AnchoredPosition"/>, in the parent's local space.</summary>
    private Vector2 ReferencePoint => Transform.Parent?.Placement is UiRectangle parent
        ? (anchorMin + (anchorMax - anchorMin) * pivot - parent.pivot) * parent.Size
        : default;

    private void SetEdges(Vector2 min, Vector2 max)
    {
        if (!Transform.Accepts(Numbers.IsFinite(min) && Numbers.IsFinite(max)))
            return;
        sizeDifference = max - min;
        anchoredPosition = min + pivot * sizeDifference;
        Transform.MarkMoved();
    }

    private void Change(ref Vector2 member, Vector2 value)
    {
        ThrowIfDestroyed();
        if (member == value || !Transform.Accepts(Numbers.IsFinite(value)))
            return;
        member = value;
        Transform.MarkMoved();
    }

    /// <summary>Queues the rectangle for a size check in the layout phase.</summary>
    private void QueueSizeCheck()
    {
        if (Module<UiState>.OrNull is not { } ui)
            return;
        ui.MarkChanged();
        if (isQueued || Owner is not { ActiveInTree: true })
            return;
        isQueued = true;
        ui.Moved.Add(this);
    }
}
