using Client.Tests.Resources;
using Engine.Hosting;
using varn;

namespace Client.Tests.Startup;

public sealed class LoadingScreenTests
{
    private const LoadingController.ELoadingType Static = LoadingController.ELoadingType.StaticUI, Auto = LoadingController.ELoadingType.Auto;

    [Fact]
    public void Progress_moves_in_whole_percents()
    {
        using var host = new HeadlessHost();
        LoadingController.SetProgress(1);
        LoadingController screen = new LaunchScene().Screen;
        screen.Show(loadingScene: false, Static);
        Assert.Equal("0%", screen.m_PercentV!.Text);
        // With double arithmetic, 0.29f would show as 28%.
        foreach (var (percent, text) in new[] { (0.29f, "29%"), (0.999f, "99%"), (1.5f, "100%"), (-1, "0%") })
        {
            LoadingController.SetProgress(percent);
            Assert.Equal(text, screen.m_PercentV.Text);
        }

        LoadingController.SetProgress(0.501f);
        LoadingController.SetProgress(0.509f);
        Assert.Equal(0.501f, screen.GetProgressValue());
        Assert.Equal(0, Allocations.Of(() => screen.SetProgressValue(0.505f), 1000));

        LoadingController.SetProgressTween(1, 1);
        host.Step(0.5f);
        Assert.InRange(screen.GetProgressValue(), 0.6f, 0.95f);
        LoadingController.SetProgressTween(0.25f, 0);
        host.Step(0.5f, 3);
        Assert.Equal("25%", screen.m_PercentV.Text);
    }

    [Fact]
    public void Show_resets_the_screen_and_cancels_a_pending_close()
    {
        using GamePackages packages = new GamePackages().Add("Main/a.txt", "a");
        packages.Build();
        using HeadlessHost host = packages.Start();
        LoadingController screen = new LaunchScene().Screen;
        int shown = 0;
        screen.CloseChatEvent = () => shown++;
        LoadingController.SceneLoadProgressFunc = () => 0.6f;
        Assert.False(LoadingController.isLoading);
        screen.Show(loadingScene: true, Static);
        Assert.True(LoadingController.isLoading);
        host.Step();
        Assert.Equal("60%", screen.m_PercentV!.Text);
        screen.SetTips("tip");
        screen.Show(loadingScene: false, Static);
        Assert.Equal((1, "0%", ""), (shown, screen.m_PercentV.Text, screen.m_Tips!.Text));

        screen.Close(waitAllResReady: false);
        screen.Close(waitAllResReady: true);
        // Showing the screen again cancels the pending close.
        screen.Show(loadingScene: false, Static);
        host.Step(0.1f, 3);
        Assert.True(screen.SceneObject.Active);
        screen.Close(waitAllResReady: true);
        host.WaitUntil(() => !screen.SceneObject.Active);
        Assert.False(LoadingController.isLoading);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Background_templates_are_loaded_by_name_and_optionally_cached(bool cached)
    {
        using GamePackages packages = new GamePackages().Add("Main/bundles.json", """[{ "builtIn": true }]""");
        foreach (string name in new[] { "one", "two" })
            packages.Add($"Main/Assets/BrennAssets/PanelTemplate/{name}.template", $$"""{ "name": "{{name}}" }""");
        packages.Build();
        using HeadlessHost host = packages.Start();
        LoadingController screen = new LaunchScene().Screen;
        screen.useCached = cached;
        screen.Show(loadingScene: false, Static);
        string[] Children() => [.. Enumerable.Range(0, screen.m_DynLoadUI!.Transform.ChildCount)
            .Select(i => screen.m_DynLoadUI.Transform.Child(i).SceneObject).Where(child => child.Active).Select(child => child.Name)];

        screen.SetDynLoadUI("one", hideProgressUI: true);
        // A second name before the first has loaded: only the second object appears.
        screen.SetDynLoadUI("two", hideProgressUI: true);
        host.WaitUntil(() => Children().Length > 0);
        host.Step(0.1f, 5);
        Assert.Equal(["two"], Children());
        Assert.Equal(LoadingController.ELoadingType.DynLoadObj, screen.GetActualLoadingType());
        screen.Show(loadingScene: false, Auto);
        Assert.Equal((true, false, false), (screen.m_DynLoadUI!.Active, screen.m_StaticUI!.Active, screen.m_Content!.Active));

        screen.SetDynLoadUI("one", hideProgressUI: false);
        host.WaitUntil(() => Children() is ["one"]);
        screen.SetDynLoadUI("two", hideProgressUI: false);
        Assert.Equal(cached, Children() is ["two"]);
        host.WaitUntil(() => Children() is ["two"]);

        // An update unloads the pictures of cached objects too.
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        screen.SetDynLoadUI("one", hideProgressUI: false);
        Assert.DoesNotContain("one", Children());
        host.WaitUntil(() => Children() is ["one"]);
        Assert.DoesNotContain(host.Entries, entry => entry.Kind is Engine.Application.LogKind.Error or Engine.Application.LogKind.Exception);
    }
}
