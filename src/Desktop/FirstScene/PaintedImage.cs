using Engine.Graphics;
using Engine.Ui;

namespace Desktop;

/// <summary>
/// Renders a material into a texture and displays it. It re-renders only when its size changes, so the shader can be
/// expensive.
/// </summary>
public sealed class PaintedImage : TextureImage
{
    public Material? Painter;

    private TargetTexture? renderTarget;

    /// <inheritdoc/>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        Paint();
    }

    /// <inheritdoc/>
    protected override void OnRectangleChanged()
    {
        base.OnRectangleChanged();
        Paint();
    }

    /// <inheritdoc/>
    protected override void OnDestroyed()
    {
        if (renderTarget != null)
            Destroy(renderTarget);
        base.OnDestroyed();
    }

    private void Paint()
    {
        Vector2 size = new Vector2(Rectangle.Rect.Width, Rectangle.Rect.Height) * (Canvas?.Scale ?? 1);
        int width = (int)MathF.Round(size.X), height = (int)MathF.Round(size.Y);
        if (Painter == null || width < 1 || height < 1 || (renderTarget != null && renderTarget.Width == width && renderTarget.Height == height))
            return;
        if (renderTarget != null)
            Destroy(renderTarget);
        renderTarget = new TargetTexture(width, height);
        Drawing.Blit(Texture.White, renderTarget, Painter);
        Texture = renderTarget;
    }
}
