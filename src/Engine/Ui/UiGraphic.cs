using Engine.Graphics;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>Something that a canvas draws in a rectangle. Its mesh is built anew only when something drawn has changed.</summary>
[OnePerObject]
public abstract class UiGraphic : StageBehaviour
{
    /// <summary>The colour by which all is multiplied.</summary>
    public Color Color { get; set; } = Color.White;
    /// <summary>How it is drawn; the default material until set, and after null.</summary>
    public Material? Material { get; set; }
    /// <summary>Whether the pointer hits it.</summary>
    public bool TakesPointer { get; set; } = true;
    /// <summary>Its place and size.</summary>
    public UiRectangle Rectangle => SceneObject.Get<UiRectangle>()!;
    /// <summary>The canvas that draws it.</summary>
    public Canvas? Canvas => Canvas.Of(this);
    /// <summary>What the canvas draws for it.</summary>
    public UiMesh Drawn => SceneObject.Get<UiMesh>()!;
    /// <summary>The texture that it shows.</summary>
    public virtual Texture MainTexture => Texture.White;
    /// <summary>How opaque it is drawn now, between 0 and 1.</summary>
    public float DrawnAlpha => 1;

    /// <summary>Asks for a new mesh.</summary>
    public virtual void MarkVerticesDirty() { }

    /// <summary>Asks for a look at material and texture.</summary>
    public virtual void MarkMaterialDirty() { }

    /// <summary>Makes the rectangle as large as the picture.</summary>
    public virtual void SetNativeSize() { }

    /// <summary>Tells the layouts above that the wanted size has changed.</summary>
    public void MarkLayoutDirty() { }

    /// <summary>The nearest place in the rectangle at which a pixel of the screen begins.</summary>
    public Vector2 SnapToPixel(Vector2 local) => local;

    /// <summary>Goes to another opacity within so many seconds of real time; the colour stays.</summary>
    public void FadeAlpha(float alpha, float seconds) { }

    /// <summary>Fills the buffer with what is to be drawn.</summary>
    protected virtual void BuildMesh(VertexBuffer buffer) { }

    /// <summary>Hands material and texture to <see cref="Drawn"/>.</summary>
    protected virtual void RefreshMaterial() { }

    /// <summary>The rectangle has another size.</summary>
    protected virtual void OnRectangleChanged() { }
}
