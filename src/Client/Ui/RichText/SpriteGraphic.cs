using Engine.Graphics;
using Engine.Ui;

namespace CustomRichText;

/// <summary>Draws the pictures that a text shows from one atlas. The text hands over their mesh.</summary>
public sealed class SpriteGraphic : UiGraphic
{
    public SpriteSheet? m_SpriteAtlas;

    private Sprite? sprite;
    private Mesh? mesh;

    public override Texture MainTexture => sprite == null ? Texture.White : sprite.Texture;

    public Mesh GetMesh() => mesh != null ? mesh : mesh = new Mesh();

    /// <summary>Any picture of the atlas: they share a texture.</summary>
    public void SetSprite(Sprite sprite) => this.sprite = sprite;

    public void UpdateMaterial() => RefreshMaterial();

    /// <summary>Without the usual part nobody else builds a mesh for it.</summary>
    protected override void OnEnabled() => TakesPointer = false;

    protected override void OnRectangleChanged() { }

    protected override void OnDestroyed()
    {
        Destroy(mesh);
        base.OnDestroyed();
    }
}
