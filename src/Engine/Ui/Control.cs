using Engine.Scene;

namespace Engine.Ui;

/// <summary>Something that the player works with the pointer.</summary>
public class Control : StageBehaviour
{
    /// <summary>Whether it can be worked.</summary>
    public bool Interactable { get; set; } = true;
    /// <summary>The graphic whose colour shows the state.</summary>
    public UiGraphic? Target { get; set; }
    /// <summary>The colour at rest.</summary>
    public Color NormalColor { get; set; } = Color.White;
    /// <summary>The colour while pressed.</summary>
    public Color PressedColor { get; set; } = new(0.78f, 0.78f, 0.78f);
    /// <summary>The colour when it can't be worked.</summary>
    public Color DisabledColor { get; set; } = new(0.78f, 0.78f, 0.78f, 0.5f);

    /// <summary>Whether it is active and can be worked.</summary>
    public bool CanInteract() => IsActive && Interactable;
}
