using Engine.Scene;

/// <summary>Tabs of which at most one is on.</summary>
public class ExTabGroup : StageBehaviour
{
    /// <summary>Whether the last tab can be switched off.</summary>
    public bool m_AllowSwitchOff;
    /// <summary>Told the place of each tab that is switched on.</summary>
    public Action<int>? onTabGroupClick;

    private readonly List<ExTab> tabs = [];

    public bool allowSwitchOff
    {
        get => m_AllowSwitchOff;
        set => m_AllowSwitchOff = value;
    }

    public void RegisterToggle(ExTab tab)
    {
        if (!tabs.Contains(tab))
            tabs.Add(tab);
    }

    public void UnregisterToggle(ExTab tab) => tabs.Remove(tab);

    public void ValidateTabIsInGroup(ExTab? tab)
    {
        if (tab == null || !tabs.Contains(tab))
            throw new ArgumentException($"Toggle {tab} is not part of ToggleGroup {this}");
    }

    /// <summary>Switches the other tabs off and tells which one is on.</summary>
    public void NotifyTabOn(ExTab tab)
    {
        ValidateTabIsInGroup(tab);
        for (int i = 0; i < tabs.Count; i++)
        {
            if (tabs[i] != tab)
                tabs[i].Set(false, true);
        }

        onTabGroupClick?.Invoke(tabs.IndexOf(tab));
    }

    public bool AnyTabsOn() => GetTabIndex() >= 0;

    /// <summary>The place of the tab that is on, -1 without one.</summary>
    public int GetTabIndex() => tabs.FindIndex(static tab => tab != null && tab.m_IsOn);

    public void SetTabClick(int index)
    {
        if (index >= 0 && index < tabs.Count)
            tabs[index].Set(true, true);
    }

    public void SetAllTogglesOff()
    {
        bool allowed = m_AllowSwitchOff;
        m_AllowSwitchOff = true;
        for (int i = 0; i < tabs.Count; i++)
            tabs[i].Set(false, true);
        m_AllowSwitchOff = allowed;
    }
}
