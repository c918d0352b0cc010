using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace Client.Tests.Ui;

public sealed class TabTests
{
    private readonly List<string> calls = [];

    [Fact]
    public void Only_one_tab_of_a_group_is_on()
    {
        using var host = new HeadlessHost();
        ExTab[] tabs = Group(out ExTabGroup group);
        tabs[0].isOn = true;
        calls.Clear();
        Click(tabs[2]);
        Assert.Equal(["0 False", "group 2", "2 True"], calls);
        Click(tabs[2]);
        Click(tabs[1], button: 1);
        tabs[1].clickCondtionFunc = () => false;
        Click(tabs[1]);
        Assert.Equal(3, calls.Count);

        tabs[2].can_select_repeat = true;
        Click(tabs[2]);
        Assert.Equal(["group 2", "2 True"], calls[3..]);
        Assert.Equal(2, group.GetTabIndex());
    }

    [Fact]
    public void The_last_tab_stays_on_unless_all_go_off()
    {
        using var host = new HeadlessHost();
        ExTab[] tabs = Group(out ExTabGroup group);
        group.SetTabClick(-1);
        group.SetTabClick(3);
        Assert.Equal((-1, false), (group.GetTabIndex(), group.AnyTabsOn()));
        group.SetTabClick(1);
        calls.Clear();
        tabs[1].isOn = false;
        Assert.True(tabs[1].isOn);
        Assert.Equal("group 1", calls[0]);

        group.SetAllTogglesOff();
        Assert.False(group.AnyTabsOn() || group.allowSwitchOff);

        tabs[0].isOn = true;
        calls.Clear();
        tabs[1].SetIsOnWithoutNotify(true);
        Assert.Equal(["0 False", "group 1"], calls);
    }

    [Fact]
    public void Tabs_show_their_state_and_leave_their_group()
    {
        using var host = new HeadlessHost();
        ExTab[] tabs = Group(out ExTabGroup group);
        var content = new SceneObject("content");
        var hint = new SceneObject("hint") { Active = false };
        (tabs[0].content_obj, tabs[0].tab_unsel_obj) = (content, hint);
        tabs[0].SceneObject.Active = false;
        tabs[0].SceneObject.Active = true;
        Assert.Equal((false, true), (content.Active, hint.Active));
        tabs[0].isOn = true;
        Assert.Equal((true, false), (content.Active, hint.Active));

        EngineObject.DestroyNow(tabs[0].SceneObject);
        Assert.Equal(-1, group.GetTabIndex());
        var stranger = new SceneObject("stranger").Add<ExTab>();
        Assert.Equal("Toggle stranger (ExTab) is not part of ToggleGroup group (ExTabGroup)",
            Assert.Throws<ArgumentException>(() => group.NotifyTabOn(stranger)).Message);
    }

    [Fact]
    public void A_tab_destroyed_before_it_was_shown_leaves_its_group()
    {
        using var host = new HeadlessHost();
        var group = new SceneObject("group").Add<ExTabGroup>();
        group.onTabGroupClick = index => calls.Add($"page {index}");
        var closedPanel = new SceneObject("panel") { Active = false };
        ExTab old = Tab(group, closedPanel.Transform);
        EngineObject.DestroyNow(old.SceneObject);
        ExTab first = Tab(group, closedPanel.Transform);
        closedPanel.Active = true;
        first.InternalTab();
        Assert.Equal(["page 0"], calls);
        group.SetAllTogglesOff();
        group.SetTabClick(0);
        Assert.True(first.isOn);
    }

    [Fact]
    public void A_tab_shows_its_page_although_the_click_callback_throws()
    {
        using var host = new HeadlessHost();
        var group = new SceneObject("group").Add<ExTabGroup>();
        ExTab[] tabs = [Tab(group), Tab(group)];
        tabs[0].InternalTab();
        group.onTabGroupClick = _ => throw new InvalidOperationException("broken callback");
        Record.Exception(tabs[1].InternalTab);
        Assert.Equal([false, true], tabs.Select(tab => tab.content_obj!.Active));
    }

    private static ExTab Tab(ExTabGroup group, Transform? parent = null)
    {
        var tab = new SceneObject("tab", parent).Add<ExTab>();
        tab.content_obj = new SceneObject("page") { Active = false };
        tab.group = group;
        return tab;
    }

    private static void Click(ExTab tab, int button = 0) => tab.PointerClicked(new PointerEvent { Button = button });

    private ExTab[] Group(out ExTabGroup group)
    {
        var made = group = new SceneObject("group").Add<ExTabGroup>();
        group.onTabGroupClick = index => calls.Add("group " + index);
        return [.. Enumerable.Range(0, 3).Select(i =>
        {
            var tab = new SceneObject("tab" + i).Add<ExTab>();
            tab.group = made;
            tab.onValueChanged.Add(on => calls.Add($"{i} {on}"));
            return tab;
        })];
    }
}
