namespace Engine.Ui;

/// <summary>A component that handles pointer presses on its object or its descendants.</summary>
public interface IPointerPress
{
    /// <summary>Called when a mouse button or finger goes down on this object.</summary>
    void PointerPressed(PointerEvent e);

    /// <summary>Called when the press ends, wherever the pointer is, or when another object takes it over as a drag.</summary>
    void PointerReleased(PointerEvent e);
}
