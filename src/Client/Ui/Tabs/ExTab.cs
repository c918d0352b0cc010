using Engine.Animation;
using Engine.Scene;
using Engine.Ui;

/// <summary>A tab that shows its content while it is on. A click switches it on and the other tabs of its group off.</summary>
public class ExTab : Control, IPointerClick, ISubmit, IPoseListener
{
    public TabTransition toggleTransition = TabTransition.Fade;
    /// <summary>The selection mark, faded in while the tab is on.</summary>
    public UiGraphic? graphic;
    public SceneObject? tab_sel_obj;
    public SceneObject? tab_unsel_obj;
    public SceneObject? content_obj;
    public Color select_color;
    public Color un_select_color;
    /// <summary>The graphic that gets <see cref="select_color"/> or <see cref="un_select_color"/>.</summary>
    public UiGraphic? color_widget;
    public ExTabGroup? m_Group;
    public Signal<bool> onValueChanged = new();
    /// <summary>If set, a click is ignored unless this returns true.</summary>
    public Func<bool>? clickCondtionFunc;
    public bool m_IsOn;
    /// <summary>Whether a click is also handled while the tab is already on.</summary>
    public bool can_select_repeat;

    public enum TabTransition
    {
        None = 0,
        Fade = 1,
    }

    public bool isOn
    {
        get => m_IsOn;
        set => Set(value);
    }

    public ExTabGroup? group
    {
        get => m_Group;
        set
        {
            SetTabGroup(value, setMemberValue: true);
            PlayEffect(instant: true);
        }
    }

    public void Set(bool value) => Set(value, sendCallback: true);

    /// <summary>Sets the state. The group is notified first; the tab stays on if the group doesn't allow all tabs to be off.</summary>
    public void Set(bool value, bool sendCallback)
    {
        if (m_IsOn == value)
            return;
        m_IsOn = value;
        if (m_Group != null && (m_IsOn || !m_Group.AnyTabsOn() && !m_Group.allowSwitchOff))
        {
            m_IsOn = true;
            m_Group.NotifyTabOn(this);
        }

        PlayEffect(toggleTransition == TabTransition.None);
        if (sendCallback)
            OnTabValueChanged(m_IsOn, excute_func: true);
    }

    /// <summary>Sets the state without raising this tab's event; the other tabs of its group still raise theirs.</summary>
    public void SetIsOnWithoutNotify(bool value)
    {
        Set(value, sendCallback: false);
        OnTabValueChanged(m_IsOn, excute_func: false);
    }

    /// <summary>Updates the objects and colour for a state, and optionally raises <see cref="onValueChanged"/>.</summary>
    public void OnTabValueChanged(bool value, bool excute_func)
    {
        ObjectCommon.SetActive(tab_sel_obj, value);
        ObjectCommon.SetActive(tab_unsel_obj, !value);
        ObjectCommon.SetActive(content_obj, value);
        if (color_widget != null)
            color_widget.Color = value ? select_color : un_select_color;
        if (excute_func)
            onValueChanged?.Invoke(value);
    }

    public void PlayEffect(bool instant)
    {
        if (graphic != null)
            graphic.FadeAlpha(m_IsOn ? 1 : 0, instant ? 0 : 0.1f);
    }

    /// <summary>Handles a click or the Enter key.</summary>
    public void InternalTab()
    {
        bool wanted = !m_IsOn;
        if (CanInteract() && (wanted || can_select_repeat) && clickCondtionFunc?.Invoke() != false)
            Set(wanted, sendCallback: true);
    }

    public void PointerClicked(PointerEvent e)
    {
        if (e.Button == 0)
            InternalTab();
    }

    public void Submitted() => InternalTab();

    /// <summary>Called after an animation has run, which may have shown or hidden the selection mark against the tab's state.</summary>
    public void PoseApplied()
    {
        if (graphic == null)
            return;
        bool isVisible = !Numbers.Near(graphic.DrawnAlpha, 0);
        if (isVisible == m_IsOn)
            return;
        m_IsOn = isVisible;
        Set(!isVisible, sendCallback: true);
    }

    /// <summary>Moves the tab to another group. If the tab is on, the new group switches its other tabs off.</summary>
    public void SetTabGroup(ExTabGroup? newGroup, bool setMemberValue)
    {
        ExTabGroup? former = m_Group;
        if (former != null)
            former.UnregisterToggle(this);
        if (setMemberValue)
            m_Group = newGroup;
        if (newGroup == null)
            return;
        newGroup.RegisterToggle(this);
        if (newGroup != former && m_IsOn)
            newGroup.NotifyTabOn(this);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SetTabGroup(m_Group, setMemberValue: false);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        PlayEffect(instant: true);
        OnTabValueChanged(m_IsOn, excute_func: false);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        PlayEffect(instant: true);
    }

    protected override void OnDestroyed()
    {
        SetTabGroup(null, setMemberValue: false);
        base.OnDestroyed();
    }
}
