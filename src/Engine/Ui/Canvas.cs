using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>The surface on which UI graphics are drawn: as a screen overlay, or in front of a camera.</summary>
[OnePerObject]
public sealed class Canvas : Component
{
    private Camera? camera;
    private float distance = 100;
    private UiRectangle? rectangle;
    private CanvasPainter? painter;
    // The camera's render target at the last Refit, so that rendering to a temporary target in between doesn't resize the UI.
    private TargetTexture? target;
    private Fit fit;

    /// <summary>The sort order: higher canvases are drawn over lower ones, also over those nested in them.</summary>
    public int Order { get; set; }

    /// <summary>The camera that renders the canvas; null for a screen overlay. A nested canvas returns its root's camera.</summary>
    public Camera? Camera
    {
        get => Outermost.UsableCamera;
        set
        {
            ThrowIfDestroyed();
            camera = value;
            ReportCameraCycle();
            Refit();
        }
    }

    /// <summary>The distance of the canvas plane from the camera.</summary>
    public float Distance
    {
        get => Outermost.distance;
        set
        {
            ThrowIfDestroyed();
            distance = value;
            Refit();
        }
    }

    /// <summary>Whether the canvas has no camera and is drawn over everything else.</summary>
    public bool IsOverlay => Camera == null;

    /// <summary>Pixels per unit.</summary>
    public float Scale
    {
        get
        {
            Canvas root = Outermost;
            return root.SceneObject.Get<CanvasFitter>() is { Enabled: true } fitter ? fitter.ScaleFor(root.Pixels) : 1;
        }
    }

    /// <summary>The nearest canvas on the component's object or its ancestors, or null.</summary>
    public static Canvas? Of(Component c)
    {
        ArgumentNullException.ThrowIfNull(c);
        return c.SceneObject.GetAbove<Canvas>(inactive: true);
    }

    /// <summary>Whether no ancestor has a canvas. A root canvas fills the screen or the camera's render target.</summary>
    internal bool IsRoot => CanvasAbove is null;

    /// <summary>The root canvas of this hierarchy, which may be this one.</summary>
    internal Canvas Outermost
    {
        get
        {
            Canvas root = this;
            while (root.CanvasAbove is { } above)
                root = above;
            return root;
        }
    }

    internal UiRectangle Rectangle => rectangle!;

    internal CanvasPainter Painter => painter ??= new(this);

    /// <summary>The pixel size of the screen or render target that a root canvas fills.</summary>
    internal Vector2 Pixels => UsableCamera == null || target == null ? new(Screen.Width, Screen.Height) : new(target.Width, target.Height);

    internal Vector2 Size => Pixels / Scale;

    internal Vector3 PositionInParent => Transform.Parent is { } parent ? parent.ToLocal(Position) : Position;

    internal Quaternion RotationInParent => Transform.RotationWithin(Transform.Parent, Rotation);

    internal Vector3 ScaleInParent => Transform.SafeDivide(new(Scale * UnitsPerPixel), Transform.Parent?.WorldScale ?? Vector3.One);

    /// <summary>Rounds a position on a root canvas to the nearest pixel boundary.</summary>
    internal Vector2 SnapToPixel(Vector2 place)
    {
        float scale = Scale;
        Vector2 corner = Pixels * rectangle!.Pivot, pixel = corner + place * scale;
        return (new Vector2(MathF.Round(pixel.X), MathF.Round(pixel.Y)) - corner) / scale;
    }

    /// <summary>Invalidates the descendants' positions and sizes if the screen, the camera or the fitter has changed.</summary>
    internal void Refit()
    {
        if (!IsRoot || SceneObject.IsTemplate)
            return;
        target = UsableCamera?.Target;
        var now = new Fit(Size, Scale, UnitsPerPixel, Position, Rotation);
        if (now == fit)
            return;
        bool hasNewScale = now.Scale != fit.Scale, hasNewSize = now.Size != fit.Size;
        fit = now;
        Transform.MarkMoved();
        if (IsActive && (hasNewScale || hasNewSize))
            RefreshLabels(hasNewScale);
    }

    internal override void Attached()
    {
        rectangle = UiRectangle.Of(SceneObject);
        rectangle.Canvas = this;
        Transform.MarkMoved();
    }

    internal override void SwitchedOn()
    {
        Module<UiState>.Current.Canvases.Add(this);
        ReportCameraCycle();
        Refit();
    }

    internal override void SwitchedOff() => Module<UiState>.Current.Canvases.Remove(this);

    internal override void Remove()
    {
        if (rectangle is { IsRemoved: false })
            rectangle.Canvas = null;
        painter?.Dispose();
        base.Remove();
    }

    private Canvas? CanvasAbove
    {
        get
        {
            for (Transform? t = Transform.Parent; t is not null; t = t.Parent)
            {
                if ((t.Placement as UiRectangle)?.Canvas.OrNull() is { } above)
                    return above;
            }

            return null;
        }
    }

    /// <summary>The assigned camera, or null if it is destroyed or a descendant of the canvas, where each would move the other.</summary>
    private Camera? UsableCamera => camera != null && !camera.Transform.IsWithin(Transform) ? camera : null;

    private float UnitsPerPixel => UsableCamera is not { } camera ? 1
        : (camera.Orthographic ? camera.HalfHeight : distance * MathF.Tan(camera.FieldOfView * MathF.PI / 360)) * 2 / Pixels.Y;

    private Quaternion Rotation => UsableCamera?.Transform.Rotation ?? Quaternion.Identity;

    private Vector3 Position
    {
        get
        {
            if (UsableCamera is not { } camera)
                return new(Pixels * rectangle!.Pivot, 0);
            Vector2 fromMiddle = Pixels * (rectangle!.Pivot - new Vector2(0.5f)) * UnitsPerPixel;
            return camera.Transform.Position + Vector3.Transform(new(fromMiddle, distance), Rotation);
        }
    }

    /// <summary>Glyphs are rasterized at their on-screen size and snapped to pixels, so labels depend on the canvas's scale and size.</summary>
    private void RefreshLabels(bool hasNewScale)
    {
        foreach (Label label in SceneObject.GetAllBelow<Label>())
        {
            if (hasNewScale)
                label.TryMarkVerticesDirty();
            else
                label.Drawn.MarkChanged();
        }
    }

    private void ReportCameraCycle()
    {
        if (IsActive && camera != null && UsableCamera is null)
            Log.Error($"The camera of the canvas \"{Name}\" is its own descendant: move it out. Until then the canvas is drawn as an overlay.", this);
    }

    private readonly record struct Fit(Vector2 Size, float Scale, float UnitsPerPixel, Vector3 Position, Quaternion Rotation);
}
