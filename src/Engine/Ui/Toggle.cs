using Engine.Scene;

namespace Engine.Ui;

/// <summary>A switch that a click turns on and off.</summary>
public sealed class Toggle : Control, IPointerClick, ISubmit
{
    private bool isOn;
    private ToggleSet? set;
    private UiGraphic? mark;

    /// <summary>Whether it is on.</summary>
    public bool IsOn { get => isOn; set => Change(value, sendEvents: true); }

    /// <summary>The set of which only one is on.</summary>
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

    /// <summary>The graphic that shows only while it is on.</summary>
    public UiGraphic? Mark
    {
        get => mark;
        set
        {
            mark = value;
            ShowMark();
        }
    }

    /// <summary>It was switched.</summary>
    public Signal<bool> Changed { get; set; } = new();

    /// <summary>Switches without an event.</summary>
    public void SetSilently(bool on) => Change(on, sendEvents: false);

    void IPointerClick.PointerClicked(PointerEvent e)
    {
        if (e.Button == 0 && CanInteract())
            IsOn = !isOn;
    }

    void ISubmit.Submitted()
    {
        if (CanInteract())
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

    /// <summary>Switches whatever its set says.</summary>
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
            // Its own state comes first: a listener of the others then sees who is on.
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
