using Engine.Application;
using Engine.Scene;

namespace Engine.Ui;

/// <summary>A control that raises <see cref="Clicked"/>.</summary>
public sealed class Button : Control, IPointerClick
{
    /// <summary>Raised by a left click or a tap.</summary>
    public Signal Clicked { get; set; } = new();

    void IPointerClick.PointerClicked(PointerEvent e)
    {
        if (e.Button == 0 && CanInteract())
            Clicked.Invoke();
    }

    /// <inheritdoc/>
    protected override void OnStarted()
    {
        if (SceneObject.GetBelow<UiGraphic>(inactive: true) is null)
            Log.Warning($"The button \"{Name}\" can't be clicked: add a graphic, such as a TextureImage, to it or to a child.", this);
    }
}
