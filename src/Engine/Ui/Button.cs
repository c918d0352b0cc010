using Engine.Scene;

namespace Engine.Ui;

/// <summary>Something to click.</summary>
public sealed class Button : Control, IPointerClick, ISubmit
{
    /// <summary>It was clicked.</summary>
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
