namespace Engine.Ui;

/// <summary>A component that takes clicks.</summary>
public interface IPointerClick
{
    /// <summary>Pressed and released here.</summary>
    void PointerClicked(PointerEvent e);
}
