using Engine.Graphics;

namespace Outpost;

/// <summary>Shows what a <see cref="MapCamera"/> sees, pixel for pixel, and lets the player drag and zoom it.</summary>
public sealed class MapView : TextureImage, IDragTarget, IWheelTarget
{
    private TargetTexture? target;

    public MapCamera? Map { get; set; }

    float IDragTarget.UsesOf(Vector2 movement) => movement.Length();

    void IDragTarget.BeginDrag(PointerEvent e) { }

    void IDragTarget.Drag(PointerEvent e) => Map?.Drag(ToViewport(e.Position - e.Delta), ToViewport(e.Position));

    void IDragTarget.EndDrag() { }

    bool IWheelTarget.TurnWheel(Vector2 turned)
    {
        Map?.Zoom(turned.Y);
        return true;
    }

    protected override void OnLateFrame()
    {
        int width = Math.Max(1, (int)(Rectangle.Rect.Width * Canvas!.Scale)), height = Math.Max(1, (int)(Rectangle.Rect.Height * Canvas.Scale));
        if (Map == null || target != null && (target.Width, target.Height) == (width, height))
            return;
        Destroy(target);
        target = new(width, height, depthBits: 24);
        Map.Camera.Target = target;
        Texture = target;
        Color = Color.White;
    }

    protected override void OnDestroyed()
    {
        Destroy(target);
        base.OnDestroyed();
    }

    private Vector2 ToViewport(Vector2 screen)
    {
        Rect area = Rectangle.Rect;
        Rectangle.ScreenToLocal(screen, camera: null, out Vector2 local);
        return (local - new Vector2(area.X, area.Y)) / new Vector2(area.Width, area.Height);
    }
}
