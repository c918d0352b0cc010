using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Tweening;

namespace Engine.Ui;

/// <summary>Base class of everything that a canvas draws. The mesh is rebuilt only after it is marked dirty.</summary>
[OnePerObject]
public abstract class UiGraphic : StageBehaviour
{
    private Color color = Color.White;
    private Material? material;
    private bool isRegistered, isQueued, hasNewVertices, hasNewMaterial;
    private UiRectangle? rectangle;
    private UiMesh? drawn;
    private Tween? fade;

    /// <summary>The vertex colour, by which the texture is multiplied.</summary>
    public Color Color
    {
        get => color;
        set
        {
            if (color.Equals(value))
                return;
            color = value;
            MarkVerticesDirty();
        }
    }

    /// <summary>The material; the default UI material unless set. Assign null to restore the default.</summary>
    [AllowNull]
    public Material Material
    {
        get => material.OrNull() ?? Module<UiState>.Current.PlainMaterial;
        set
        {
            if (ReferenceEquals(material, value))
                return;
            material = value;
            MarkVerticesDirty();
            MarkMaterialDirty();
        }
    }

    /// <summary>Whether the graphic takes part in hit testing.</summary>
    public bool TakesPointer { get; set; } = true;

    /// <summary>The rectangle on the same object, which gives the position and size.</summary>
    public UiRectangle Rectangle => rectangle!;

    /// <summary>The canvas that draws the graphic; null if it isn't on one.</summary>
    public Canvas? Canvas => Canvas.Of(this);

    /// <summary>The component that holds the built mesh, material and texture for the canvas.</summary>
    public UiMesh Drawn => drawn!;

    /// <summary>The texture to draw with: the graphic's own, else the material's, else white.</summary>
    public virtual Texture MainTexture => OwnTexture ?? Material.MainTexture ?? Texture.White;

    /// <summary>The current opacity from <see cref="FadeAlpha"/>, 0 to 1.</summary>
    public float DrawnAlpha => drawn!.Opacity;

    /// <summary>Schedules a call of <see cref="BuildMesh"/> before the next draw.</summary>
    public virtual void MarkVerticesDirty()
    {
        hasNewVertices = true;
        Queue();
    }

    /// <summary>Schedules a call of <see cref="RefreshMaterial"/> before the next draw.</summary>
    public virtual void MarkMaterialDirty()
    {
        hasNewMaterial = true;
        Queue();
    }

    /// <summary>Resizes the rectangle to the pixel size of the graphic's sprite or texture.</summary>
    public virtual void SetNativeSize() { }

    /// <summary>Schedules the enclosing layouts to run, because the preferred size has changed.</summary>
    public void MarkLayoutDirty()
    {
        if (isRegistered)
            Module<UiState>.Current.Layouts.Mark(SceneObject);
    }

    /// <summary>Rounds a local position to the nearest screen pixel boundary.</summary>
    public Vector2 SnapToPixel(Vector2 local)
    {
        if (Canvas is not { } canvas)
            return local;
        Matrix4 place = Rectangle.InCanvas;
        Vector3 point = place.Point(new(local, 0));
        Vector3 snapped = place.InverseInPlane.Point(new(canvas.Outermost.SnapToPixel(new(point.X, point.Y)), point.Z));
        return new(snapped.X, snapped.Y);
    }

    /// <summary>Fades to an opacity over the given unscaled seconds, without changing <see cref="Color"/>.</summary>
    public void FadeAlpha(float alpha, float seconds)
    {
        ThrowIfDestroyed();
        fade?.Kill();
        fade = null;
        if (!(seconds > 0))
        {
            drawn!.Opacity = alpha;
            return;
        }

        fade = Tween.Value(drawn!.Opacity, alpha, seconds, opacity => drawn.Opacity = opacity);
        (fade.Unscaled, fade.Ease) = (true, static time => time);
    }

    /// <summary>Fills the empty buffer with the graphic's mesh. The buffer is shared: don't keep it after the call.</summary>
    protected virtual void BuildMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        buffer.AddArea(Rectangle.Rect, new(0, 0, 1, 1), Color.To32());
    }

    /// <summary>Assigns the material and texture to <see cref="Drawn"/>.</summary>
    protected virtual void RefreshMaterial()
    {
        Material material = Material;
        Texture shown = MainTexture;
        Drawn.Material = material;
        // Null selects the material's texture, so that later changes to the material show.
        Drawn.Texture = OwnTexture is null && ReferenceEquals(shown, material.MainTexture ?? Texture.White) ? null : shown;
    }

    /// <summary>Called when the rectangle's size or pivot has changed.</summary>
    protected virtual void OnRectangleChanged() => MarkVerticesDirty();

    /// <inheritdoc/>
    protected override void OnEnabled()
    {
        isRegistered = true;
        MarkVerticesDirty();
        MarkMaterialDirty();
        MarkLayoutDirty();
    }

    /// <inheritdoc/>
    protected override void OnDisabled()
    {
        MarkLayoutDirty();
        isRegistered = false;
        Drawn.MarkChanged();
    }

    /// <summary>The assigned texture, even if it is destroyed; null if none is assigned.</summary>
    private protected virtual Texture? OwnTexture => null;

    /// <summary>Calls <see cref="MarkVerticesDirty"/> and logs what an override throws, so that other graphics are unaffected.</summary>
    internal void TryMarkVerticesDirty()
    {
        try
        {
            MarkVerticesDirty();
        }
        catch (Exception e)
        {
            Log.Exception(e, this);
        }
    }

    internal void RectangleChanged() => OnRectangleChanged();

    /// <summary>Refreshes the material and rebuilds the mesh, if they are dirty.</summary>
    internal void Build(VertexBuffer buffer)
    {
        isQueued = false;
        if (!isRegistered || IsRemoved)
            return;
        if (hasNewMaterial)
        {
            hasNewMaterial = false;
            Callbacks.Run(static graphic => graphic.RefreshMaterial(), this);
        }

        if (!hasNewVertices || IsRemoved)
            return;
        hasNewVertices = false;
        buffer.Clear();
        BuildMesh(buffer);
        for (int i = 0; !IsRemoved && i < SceneObject.Components.Count; i++)
        {
            if (SceneObject.Components[i] is IMeshEffect effect && SceneObject.Components[i].IsActive)
                Callbacks.Run(static call => call.effect.AdjustMesh(call.buffer), (effect, buffer));
        }

        if (IsRemoved)
            return;

        if (Drawn.SnapsToPixels)
            Drawn.Scale = Canvas?.Scale ?? 1;
        Drawn.CopyFrom(buffer);
    }

    internal override void Attached()
    {
        rectangle = UiRectangle.Of(SceneObject);
        drawn = SceneObject.Get<UiMesh>() ?? SceneObject.Add<UiMesh>();
        drawn.Graphic = this;
    }

    /// <summary>Queues a rebuild. A subclass that skips base.OnEnabled is never queued and supplies its mesh itself.</summary>
    private void Queue()
    {
        ThrowIfDestroyed();
        if (isQueued || !isRegistered)
            return;
        isQueued = true;
        Module<UiState>.Current.Dirty.Add(this);
    }
}
