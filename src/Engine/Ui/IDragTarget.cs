namespace Engine.Ui;

/// <summary>A component that can be dragged with the left mouse button or a finger.</summary>
public interface IDragTarget
{
    /// <summary>
    /// How many pixels of the movement since the press it would follow. The target that follows the most gets the drag; 0 declines.
    /// Return 0 for the first few pixels, or a slightly shaky click on a button inside becomes a drag.
    /// </summary>
    float UsesOf(Vector2 movement);

    /// <summary>Called once, right before the first <see cref="Drag"/>.</summary>
    void BeginDrag(PointerEvent e);

    /// <summary>Called in each frame in which the pointer has moved. The first delta is the whole movement since the press.</summary>
    void Drag(PointerEvent e);

    /// <summary>Called when the pointer is released.</summary>
    void EndDrag();
}
