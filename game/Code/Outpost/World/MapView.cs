namespace Outpost;

/// <summary>Shows what a <see cref="MapCamera"/> sees, pixel for pixel, and lets the player drag and zoom it.</summary>
public sealed class MapView : CameraView, IDragTarget, IWheelTarget
{
    public MapCamera? Map
    {
        get;
        set
        {
            field = value;
            Camera = value?.Camera;
        }
    }

    float IDragTarget.UsesOf(Vector2 movement) => movement.Length();

    void IDragTarget.BeginDrag(PointerEvent e) { }

    void IDragTarget.Drag(PointerEvent e) => Map?.Drag(ToViewport(e.Position - e.Delta), ToViewport(e.Position));

    void IDragTarget.EndDrag() { }

    bool IWheelTarget.TurnWheel(Vector2 turned)
    {
        Map?.Zoom(turned.Y);
        return true;
    }

    private Vector2 ToViewport(Vector2 screen)
    {
        Rect area = Rectangle.Rect;
        Rectangle.ScreenToLocal(screen, camera: null, out Vector2 local);
        return (local - new Vector2(area.X, area.Y)) / new Vector2(area.Width, area.Height);
    }
}
