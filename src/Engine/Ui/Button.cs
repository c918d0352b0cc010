using Engine.Scene;

namespace Engine.Ui;

/// <summary>A control that raises <see cref="Clicked"/>.</summary>
public sealed class Button : Control, IPointerClick, ISubmit
{
    /// <summary>Raised by a left click or a tap, or by Enter while the button is selected.</summary>
    public Signal Clicked { get; set; } = new();

    void IPointerClick.PointerClicked(PointerEvent e)
    {
        if (e.Button == 0 && CanInteract())
            Clicked.Invoke();
    }

    void ISubmit.Submitted()
    {
        if (CanInteract())
            Clicked.Invoke();
    }
}
