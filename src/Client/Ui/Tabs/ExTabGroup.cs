using Engine.Application;
using Engine.Scene;

/// <summary>A group of tabs of which at most one is on.</summary>
public class ExTabGroup : StageBehaviour
{
    /// <summary>Whether the tab that is on can be switched off, leaving none on.</summary>
    public bool m_AllowSwitchOff;
    /// <summary>Invoked with the index of the tab that was switched on.</summary>
    public Action<int>? onTabGroupClick;

    private readonly List<ExTab> registered = [];

    public bool allowSwitchOff
    {
        get => m_AllowSwitchOff;
        set => m_AllowSwitchOff = value;
    }

    /// <summary>The tabs without those that were destroyed before they were shown, which never unregister.</summary>
    private List<ExTab> Tabs
    {
        get
        {
            registered.RemoveAll(static tab => tab == null);
            return registered;
        }
    }

    public void RegisterToggle(ExTab tab)
    {
        if (!registered.Contains(tab))
            registered.Add(tab);
    }

    public void UnregisterToggle(ExTab tab) => registered.Remove(tab);

    public void ValidateTabIsInGroup(ExTab? tab)
    {
        if (tab == null || !registered.Contains(tab))
            throw new ArgumentException($"Toggle {tab} is not part of ToggleGroup {this}");
    }

    /// <summary>Switches the other tabs off and invokes <see cref="onTabGroupClick"/>; throws if the tab isn't in the group.</summary>
    public void NotifyTabOn(ExTab tab)
    {
        ValidateTabIsInGroup(tab);
        foreach (ExTab other in Tabs.ToArray())
        {
            if (other == tab || !IsRegistered(other))
                continue;
            other.Set(false, sendCallback: true);
            // A listener may have chosen another tab.
            if (!IsRegistered(tab) || !tab.m_IsOn)
                return;
        }

        Callbacks.Run(ref onTabGroupClick, Tabs.IndexOf(tab));
    }

    public bool AnyTabsOn() => GetTabIndex() >= 0;

    /// <summary>The index of the tab that is on, or -1.</summary>
    public int GetTabIndex() => Tabs.FindIndex(static tab => tab.m_IsOn);

    public void SetTabClick(int index)
    {
        if (index >= 0 && index < Tabs.Count)
            registered[index].Set(true, sendCallback: true);
    }

    public void SetAllTogglesOff()
    {
        foreach (ExTab tab in Tabs.ToArray())
        {
            if (IsRegistered(tab))
                tab.Set(false, sendCallback: true, mayLeaveNoneOn: true);
        }
    }

    private bool IsRegistered(ExTab tab) => tab != null && registered.Contains(tab);
}
