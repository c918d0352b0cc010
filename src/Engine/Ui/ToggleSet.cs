using Engine.Scene;

namespace Engine.Ui;

/// <summary>A radio group: at most one of its toggles is on.</summary>
public sealed class ToggleSet : StageBehaviour
{
    /// <summary>Whether the toggle that is on can be switched off, leaving none on.</summary>
    public bool AllowNone { get; set; }

    private int rounds;

    /// <summary>Switches off all members except the given one, optionally raising their events.</summary>
    public void Notify(Toggle on, bool sendEvents = true)
    {
        int round = ++rounds;
        foreach (Toggle toggle in Members.ToArray())
        {
            // A listener may have switched on another toggle, which has then switched off the rest.
            if (round != rounds)
                return;
            if (!ReferenceEquals(toggle, on))
                toggle.Switch(on: false, sendEvents);
        }
    }

    /// <summary>Includes toggles that have been deactivated, so that a hidden toggle is switched off along with the others.</summary>
    internal List<Toggle> Members { get; } = [];

    internal bool CanSwitchOff(Toggle toggle) => AllowNone || Members.Exists(other => !ReferenceEquals(other, toggle) && other != null && other.IsOn);
}
