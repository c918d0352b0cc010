namespace Engine.Ui;

/// <summary>A component that takes presses.</summary>
public interface IPointerPress
{
    /// <summary>A button or finger went down here.</summary>
    void PointerPressed(PointerEvent e);

    /// <summary>The one that went down here went up, wherever it is now.</summary>
    void PointerReleased(PointerEvent e);
}
