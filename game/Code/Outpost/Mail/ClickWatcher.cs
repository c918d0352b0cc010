namespace Outpost;

/// <summary>
/// Reports a click after the button's listeners have run, unless they have hidden the button.
/// Another listener won't do: the test screens clear them, and clones lose them.
/// </summary>
public sealed class ClickWatcher : StageBehaviour, IPointerClick
{
    /// <summary>Null for a button that always sends a command.</summary>
    public Action? Clicked { get; set; }

    public void PointerClicked(PointerEvent e)
    {
        if (e.Button == 0)
            (Clicked ?? SceneObject.GetAbove<MailPanel>()!.OnCommand)();
    }
}
