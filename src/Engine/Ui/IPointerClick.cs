namespace Engine.Ui;

/// <summary>A component that handles clicks on its object or its descendants.</summary>
public interface IPointerClick
{
    /// <summary>Called when the pointer was pressed and released over this object without dragging.</summary>
    void PointerClicked(PointerEvent e);
}
