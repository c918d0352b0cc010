using Engine.Scene;

namespace Engine.Ui;

/// <summary>Toggles of which only one is on.</summary>
public sealed class ToggleSet : StageBehaviour
{
    /// <summary>Whether the last one can be switched off.</summary>
    public bool AllowNone { get; set; }

    /// <summary>Switches off all but one, with or without their events.</summary>
    public void Notify(Toggle on, bool sendEvents = true)
    {
        foreach (Toggle toggle in Members.ToArray())
        {
            if (!ReferenceEquals(toggle, on))
                toggle.Switch(false, sendEvents);
        }
    }

    /// <summary>All that were ever active: one that is hidden comes back as the others left it.</summary>
    internal List<Toggle> Members { get; } = [];

    internal bool CanSwitchOff(Toggle toggle) => AllowNone || Members.Exists(other => !ReferenceEquals(other, toggle) && other != null && other.IsOn);
}
