using Engine.Application;
using Engine.Scene;

/// <summary>A group of tabs of which at most one is on.</summary>
public class ExTabGroup : StageBehaviour
{
    /// <summary>Whether the tab that is on can be switched off, leaving none on.</summary>
    public bool m_AllowSwitchOff;
    /// <summary>Invoked with the index of the tab that was switched on.</summary>
    public Action<int>? onTabGroupClick;

    private readonly List<ExTab> tabs = [];

    public bool allowSwitchOff
    {
        get => m_AllowSwitchOff;
        set => m_AllowSwitchOff = value;
    }

    public void RegisterToggle(ExTab tab)
    {
        // Tabs that were destroyed before they were shown have never unregistered.
        tabs.RemoveAll(static other => other == null);
        if (!tabs.Contains(tab))
            tabs.Add(tab);
    }

    public void UnregisterToggle(ExTab tab) => tabs.Remove(tab);

    public void ValidateTabIsInGroup(ExTab? tab)
    {
        if (tab == null || !tabs.Contains(tab))
            throw new ArgumentException($"Toggle {tab} is not part of ToggleGroup {this}");
    }

    /// <summary>Switches the other tabs off and invokes <see cref="onTabGroupClick"/>; throws if the tab isn't in the group.</summary>
    public void NotifyTabOn(ExTab tab)
    {
        ValidateTabIsInGroup(tab);
        // Not foreach: a listener may add or remove tabs.
        for (int i = 0; i < tabs.Count; i++)
        {
            if (tabs[i] != tab)
                tabs[i].Set(false, sendCallback: true);
        }

        Callbacks.Run(ref onTabGroupClick, tabs.IndexOf(tab));
    }

    public bool AnyTabsOn() => GetTabIndex() >= 0;

    /// <summary>The index of the tab that is on, or -1.</summary>
    public int GetTabIndex() => tabs.FindIndex(static tab => tab != null && tab.m_IsOn);

    public void SetTabClick(int index)
    {
        if (index >= 0 && index < tabs.Count)
            tabs[index].Set(true, sendCallback: true);
    }

    public void SetAllTogglesOff()
    {
        bool usual = m_AllowSwitchOff;
        m_AllowSwitchOff = true;
        for (int i = 0; i < tabs.Count; i++)
            tabs[i].Set(false, sendCallback: true);
        m_AllowSwitchOff = usual;
    }
}
