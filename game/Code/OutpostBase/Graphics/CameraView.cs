using Engine.Graphics;
using Engine.Rendering;

namespace Outpost;

/// <summary>Shows what a camera sees, through a render target that follows the size of its rectangle.</summary>
public class CameraView : TextureImage
{
    private TargetTexture? target;

    public Camera? Camera { get; set; }

    protected override void OnLateFrame()
    {
        Vector2 pixels = new Vector2(Rectangle.Rect.Width, Rectangle.Rect.Height) * Canvas!.Scale;
        Int2 size = TargetTexture.Limit(Math.Max(1, (int)pixels.X), Math.Max(1, (int)pixels.Y));
        if (Camera == null || target != null && (target.Width, target.Height) == (size.X, size.Y))
            return;
        Destroy(target);
        target = new(size.X, size.Y, depthBits: 24);
        Camera.Target = target;
        Texture = target;
        Color = Color.White;
    }

    protected override void OnDestroyed()
    {
        Destroy(target);
        base.OnDestroyed();
    }
}
