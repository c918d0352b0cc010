using Engine.Hosting;
using Engine.Scene;

namespace Client.Tests.Ui;

/// <summary>Switches, moves and destroys tabs at random, also from their listeners and from the pages that they show.</summary>
public sealed class RandomTabTests
{
    private const int MaxDepth = 3;

    private readonly List<ExTab> tabs = [];
    private readonly Dictionary<ExTab, bool> reported = [];
    private Random random = null!;
    private ExTabGroup group = null!;
    private ExTab? chosen;
    private int depth;

    [Fact]
    public void One_tab_is_on_and_everyone_has_heard_of_it()
    {
        foreach (int seed in Seeds.Many(100))
        {
            random = new Random(seed);
            using var host = new HeadlessHost();
            tabs.Clear();
            reported.Clear();
            chosen = null;
            group = new SceneObject("group").Add<ExTabGroup>();
            group.onTabGroupClick = index =>
            {
                chosen = tabs[index];
                CallBack();
            };
            for (int i = 0; i < 4; i++)
                Add();
            for (int i = 0; i < 100; i++)
            {
                Call();
                AssertState(seed, i);
                host.Step();
            }

            Assert.All(host.Entries, entry => Assert.True(entry.Text == "FormatException: on purpose", $"Seed {seed}: {entry.Text} {entry.StackTrace}"));
        }
    }

    private void AssertState(int seed, int step)
    {
        string state = $"Seed {seed}, step {step}: " + string.Join(' ', tabs.Select(tab => $"{tab.m_IsOn}/{tab.content_obj!.Active}/{reported.GetValueOrDefault(tab)}"));
        Assert.True(tabs.Count(tab => tab.m_IsOn) <= 1, state);
        Assert.All(tabs, tab => Assert.True(tab.m_IsOn == tab.content_obj!.Active && tab.m_IsOn == tab.tab_sel_obj!.Active, state));
        Assert.All(tabs, tab => Assert.True(tab.m_IsOn == reported.GetValueOrDefault(tab), state));
        Assert.True(group.GetTabIndex() < 0 || tabs[group.GetTabIndex()] == chosen, state + $" chosen {tabs.IndexOf(chosen!)}");
    }

    private void Add()
    {
        var page = new SceneObject("page") { Active = false };
        page.Add<Page>().Shown = CallBack;
        var tab = new SceneObject("tab").Add<ExTab>();
        (tab.content_obj, tab.tab_sel_obj, tab.can_select_repeat) = (page, new SceneObject("mark") { Active = false }, random.Next(2) == 0);
        tab.onValueChanged.Add(isOn =>
        {
            reported[tab] = isOn;
            CallBack();
        });
        tabs.Add(tab);
        tab.group = group;
    }

    private void Call()
    {
        ExTab? tab = tabs.Count == 0 ? null : tabs[random.Next(tabs.Count)];
        switch (random.Next(10))
        {
            case 0 when tabs.Count < 5: Add(); break;
            case 1 when tab != null:
                tabs.Remove(tab);
                if (random.Next(2) == 0)
                    EngineObject.DestroyNow(tab.SceneObject);
                else
                    EngineObject.Destroy(tab.SceneObject);
                break;
            case 2: group.SetAllTogglesOff(); break;
            case 3: group.allowSwitchOff = !group.allowSwitchOff; break;
            case 4 when tab != null: tab.isOn = false; break;
            case 5 when tab != null: group.SetTabClick(tabs.IndexOf(tab)); break;
            case > 5 when tab != null: tab.InternalTab(); break;
        }
    }

    private void CallBack()
    {
        if (depth == MaxDepth || random.Next(3) > 0)
            return;
        depth++;
        Call();
        depth--;
        if (random.Next(4) == 0)
            throw new FormatException("on purpose");
    }

    private sealed class Page : StageBehaviour
    {
        public Action? Shown { get; set; }

        protected override void OnEnabled() => Shown?.Invoke();

        protected override void OnDisabled() => Shown?.Invoke();
    }
}
