using Engine.Scene;

namespace Engine.Ui;

/// <summary>A switch that a click turns on and off.</summary>
public sealed class Toggle : Control
{
    /// <summary>Whether it is on.</summary>
    public bool IsOn { get; set; }
    /// <summary>The set of which only one is on.</summary>
    public ToggleSet? Set { get; set; }
    /// <summary>The graphic that shows only while it is on.</summary>
    public UiGraphic? Mark { get; set; }
    /// <summary>It was switched.</summary>
    public Signal<bool> Changed { get; set; } = new();

    /// <summary>Switches without an event.</summary>
    public void SetSilently(bool on) => IsOn = on;
}
