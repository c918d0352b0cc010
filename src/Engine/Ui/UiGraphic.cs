using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Something that a canvas draws in a rectangle. Its mesh is built anew only when something drawn has changed.</summary>
[OnePerObject]
public abstract class UiGraphic : StageBehaviour
{
    private Color color = Color.White;
    private Material? material;
    private bool isJoined, isQueued, hasNewVertices, hasNewMaterial;
    private UiRectangle? rectangle;
    private UiMesh? drawn;

    /// <summary>The colour by which all is multiplied.</summary>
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

    /// <summary>How it is drawn; the default material until set, and after null.</summary>
    [AllowNull]
    public Material Material
    {
        get => material == null ? Module<UiState>.Current.PlainMaterial : material;
        set
        {
            if (ReferenceEquals(material, value))
                return;
            material = value;
            MarkVerticesDirty();
            MarkMaterialDirty();
        }
    }

    /// <summary>Whether the pointer hits it.</summary>
    public bool TakesPointer { get; set; } = true;

    /// <summary>Its place and size.</summary>
    public UiRectangle Rectangle => rectangle!;

    /// <summary>The canvas that draws it.</summary>
    public Canvas? Canvas => Canvas.Of(this);

    /// <summary>What the canvas draws for it.</summary>
    public UiMesh Drawn => drawn!;

    /// <summary>The texture that it shows.</summary>
    public virtual Texture MainTexture => OwnTexture ?? Material.MainTexture ?? Texture.White;

    /// <summary>How opaque it is drawn now, between 0 and 1.</summary>
    public float DrawnAlpha => drawn!.Opacity;

    /// <summary>Asks for a new mesh.</summary>
    public virtual void MarkVerticesDirty()
    {
        hasNewVertices = true;
        Queue();
    }

    /// <summary>Asks for a look at material and texture.</summary>
    public virtual void MarkMaterialDirty()
    {
        hasNewMaterial = true;
        Queue();
    }

    /// <summary>Makes the rectangle as large as the picture.</summary>
    public virtual void SetNativeSize() { }

    /// <summary>Tells the layouts above that the wanted size has changed.</summary>
    public void MarkLayoutDirty()
    {
        if (isJoined)
            Module<UiState>.Current.Layouts.Mark(SceneObject);
    }

    /// <summary>The nearest place in the rectangle at which a pixel of the screen begins.</summary>
    public Vector2 SnapToPixel(Vector2 local)
    {
        if (Canvas is not { } canvas)
            return local;
        Matrix4 place = Rectangle.InCanvas;
        Vector3 point = place.Point(new(local, 0));
        Vector3 snapped = place.Inverse.Point(new(canvas.Outermost.SnapToPixel(new(point.X, point.Y)), point.Z));
        return new(snapped.X, snapped.Y);
    }

    /// <summary>Goes to another opacity within so many seconds of real time; the colour stays.</summary>
    public void FadeAlpha(float alpha, float seconds)
    {
        ThrowIfDestroyed();
        Module<UiState>.Current.Fades.Start(drawn!, alpha, seconds);
    }

    /// <summary>Fills the buffer with what is to be drawn.</summary>
    protected virtual void BuildMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        buffer.AddArea(Rectangle.Rect, new(0, 0, 1, 1), Color.To32());
    }

    /// <summary>Hands material and texture to <see cref="Drawn"/>.</summary>
    protected virtual void RefreshMaterial()
    {
        Material material = Material;
        Texture shown = MainTexture;
        Drawn.Material = material;
        // What comes from the material follows it.
        Drawn.Texture = OwnTexture is null && ReferenceEquals(shown, material.MainTexture ?? Texture.White) ? null : shown;
    }

    /// <summary>The rectangle has another size.</summary>
    protected virtual void OnRectangleChanged() => MarkVerticesDirty();

    /// <inheritdoc/>
    protected override void OnEnabled()
    {
        isJoined = true;
        MarkVerticesDirty();
        MarkMaterialDirty();
        MarkLayoutDirty();
    }

    /// <inheritdoc/>
    protected override void OnDisabled()
    {
        MarkLayoutDirty();
        isJoined = false;
        Drawn.NoteChange();
    }

    /// <summary>The texture set on it, also a destroyed one; null when none is set.</summary>
    private protected virtual Texture? OwnTexture => null;

    /// <summary>Asks for a new mesh because of something around it; an error of a derived class concerns only that one.</summary>
    internal void Renew()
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

    /// <summary>Builds what has become dirty.</summary>
    internal void Build(VertexBuffer buffer)
    {
        isQueued = false;
        if (!isJoined || IsRemoved)
            return;
        if (hasNewMaterial)
        {
            hasNewMaterial = false;
            RefreshMaterial();
        }

        if (!hasNewVertices)
            return;
        hasNewVertices = false;
        buffer.Clear();
        BuildMesh(buffer);
        List<Component> components = SceneObject.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is IMeshEffect effect && components[i].IsActive)
                effect.AdjustMesh(buffer);
        }

        if (Drawn.SnapsToPixels)
            Drawn.Scale = Canvas?.Scale ?? 1;
        Drawn.Take(buffer);
    }

    internal override void Attached()
    {
        rectangle = UiRectangle.Of(SceneObject);
        drawn = SceneObject.Get<UiMesh>() ?? SceneObject.Add<UiMesh>();
        drawn.Graphic = this;
    }

    /// <summary>One that did not join hands over its mesh itself.</summary>
    private void Queue()
    {
        ThrowIfDestroyed();
        if (isQueued || !isJoined)
            return;
        isQueued = true;
        Module<UiState>.Current.Dirty.Add(this);
    }
}
