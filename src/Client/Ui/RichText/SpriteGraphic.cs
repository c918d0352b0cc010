using Engine.Graphics;
using Engine.Scene;
using Engine.Ui;

namespace CustomRichText;

/// <summary>Draws a <see cref="RichText"/>'s inline sprites from one atlas. The text supplies the mesh.</summary>
public sealed class SpriteGraphic : UiGraphic
{
    public SpriteSheet? m_SpriteAtlas;

    private Sprite? sprite;
    private Mesh? mesh;

    public override Texture MainTexture => sprite == null ? Texture.White : sprite.Texture;

    public Mesh GetMesh() => mesh.OrNull() ?? (mesh = new Mesh());

    /// <summary>Selects the texture; any sprite of the atlas will do, since they share one.</summary>
    public void SetSprite(Sprite sprite) => this.sprite = sprite;

    public void UpdateMaterial() => RefreshMaterial();

    /// <summary>Doesn't call the base method, so that the engine never rebuilds the mesh that the text supplies.</summary>
    protected override void OnEnabled() => TakesPointer = false;

    protected override void OnRectangleChanged() { }

    protected override void OnDestroyed()
    {
        Destroy(mesh);
        base.OnDestroyed();
    }
}
