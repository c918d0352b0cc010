using Engine.Scene;

namespace Engine.Ui;

/// <summary>A switch that a click turns on and off.</summary>
public sealed class Toggle : Control, IPointerClick
{
    private bool isOn;
    private ToggleSet? set;
    private UiGraphic? mark;

    /// <summary>The toggle's state. Switching off is ignored if its <see cref="Set"/> requires this toggle to stay on.</summary>
    public bool IsOn { get => isOn; set => Change(value, sendEvents: true); }

    /// <summary>The radio group that the toggle belongs to, or null.</summary>
    public ToggleSet? Set
    {
        get => set;
        set
        {
            set?.Members.Remove(this);
            set = value;
            if (WasCreated && !HasEnded)
                Join();
        }
    }

    /// <summary>The check mark, visible only while the toggle is on.</summary>
    public UiGraphic? Mark
    {
        get => mark;
        set
        {
            mark = value;
            ShowMark();
        }
    }

    /// <summary>Raised with the new state when the player or code switches the toggle.</summary>
    public Signal<bool> Changed { get; set; } = new();

    /// <summary>Sets the state without raising <see cref="Changed"/>.</summary>
    public void SetSilently(bool on) => Change(on, sendEvents: false);

    void IPointerClick.PointerClicked(PointerEvent e)
    {
        if (e.Button == 0 && CanInteract())
            IsOn = !isOn;
    }

    /// <inheritdoc/>
    protected override void OnCreated()
    {
        base.OnCreated();
        Join();
    }

    /// <inheritdoc/>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowMark();
    }

    /// <inheritdoc/>
    protected override void OnDestroyed()
    {
        if (set is not null)
            set.Members.Remove(this);
    }

    /// <summary>Sets the state without consulting the <see cref="Set"/>.</summary>
    internal void Switch(bool on, bool sendEvents)
    {
        if (isOn == on)
            return;
        isOn = on;
        ShowMark();
        if (sendEvents)
            Changed.Invoke(on);
    }

    private void Change(bool on, bool sendEvents)
    {
        if (isOn == on || !on && set != null && IsActive && !set.CanSwitchOff(this))
            return;
        if (on && set != null && WasCreated)
        {
            // Set this toggle's state first, so that the other toggles' listeners already see it on.
            isOn = true;
            ShowMark();
            set.Notify(this, sendEvents);
            if (sendEvents && isOn)
                Changed.Invoke(true);
            return;
        }

        Switch(on, sendEvents);
    }

    private void Join()
    {
        if (set == null || set.Members.Contains(this))
            return;
        set.Members.Add(this);
        if (isOn)
            set.Notify(this);
    }

    private void ShowMark()
    {
        if (mark != null)
            mark.FadeAlpha(isOn ? 1 : 0, 0);
    }
}
