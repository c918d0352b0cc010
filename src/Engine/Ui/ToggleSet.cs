using Engine.Scene;

namespace Engine.Ui;

/// <summary>Toggles of which only one is on.</summary>
public sealed class ToggleSet : StageBehaviour
{
    /// <summary>Whether the last one can be switched off.</summary>
    public bool AllowNone { get; set; }

    /// <summary>Switches off all but one, with or without their events.</summary>
    public void Notify(Toggle on, bool sendEvents = true) { }
}
