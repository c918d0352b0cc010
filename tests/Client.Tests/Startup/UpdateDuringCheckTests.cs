using QUON.Common;
using varn;

namespace Client.Tests.Startup;

/// <summary>Updates and version checks that the game starts while others are running.</summary>
public sealed class UpdateDuringCheckTests : IDisposable
{
    private const int OtherServer = 8;

    private readonly ClientStart start = new();
    private readonly ManualResetEventSlim replies = new(initialState: true);

    public void Dispose()
    {
        replies.Set();
        start.Dispose();
        replies.Dispose();
    }

    [Fact]
    public void An_update_during_a_check_finds_the_new_version()
    {
        PlayAndPublish();
        Hold(() => GameHotFixLua.OnReturnLoginStatus(0));
        Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate);
        FinishUpdate();
        Assert.Equal("new", Content());
    }

    [Fact]
    public void A_check_during_an_update_does_not_stop_it()
    {
        PlayAndPublish();
        Hold(() => Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate));
        GameHotFixLua.OnReturnLoginStatus(0);
        FinishUpdate();
        Assert.Equal(("new", ""), (Content(), start.Scene.Shown));
    }

    [Fact]
    public void Another_server_that_is_chosen_during_a_check_is_asked_for_its_version()
    {
        PlayAndPublish();
        Hold(() => GameHotFixLua.OnReturnLoginStatus(0));
        GameVersion.SetServerId(OtherServer, GameVersion.EServerIdFrom.FROM_MANUAL_SET);
        Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ChangeServer);
        FinishUpdate();
        Assert.Contains(start.Requests, request => request.EndsWith($"&serverId={OtherServer}", StringComparison.Ordinal));
    }

    [Fact]
    public void Two_updates_in_a_row_end_on_the_new_version()
    {
        PlayAndPublish();
        Hold(() => Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate));
        Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ForceUpdate);
        FinishUpdate();
        Assert.Equal(("new", "1.0.1"), (Content(), GameVersion.GetResVersion()));
    }

    [Fact]
    public void A_check_succeeds_beside_another_request_to_the_same_service()
    {
        Launch();
        bool isWaiting = false;
        start.VersionAnswer = () =>
        {
            isWaiting = true;
            return null;
        };
        HttpAccessorManager.Instance.StartRequestGet(GameVersion.GetWebServerUrl() + "?notes", null, 10_000);
        start.Host.WaitUntil(() => isWaiting);
        start.VersionAnswer = null;
        GameHotFixLua.OnReturnLoginStatus(0);
        start.Host.WaitUntil(() => Logged("ReCheckRemoteVersionDone") == 1);
        Assert.Equal("", start.Scene.Shown);
    }

    [Fact]
    public void A_return_to_the_login_ends_neither_a_check_nor_an_update()
    {
        PlayAndPublish();
        Hold(() => GameHotFixLua.OnReturnLoginStatus(0));
        MgrBase.ClearAndReturnLogin();
        start.Host.Step();
        replies.Set();
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
        Assert.Equal("RestartMessage|RestartTitle", start.Scene.Shown);

        Hold(() => Launcher.Instance!.TryToUpdateResource(eReturnLoginReason.ChangeServer));
        MgrBase.ClearAndReturnLogin();
        FinishUpdate();
        Assert.Equal("new", Content());
    }

    private void Launch()
    {
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
    }

    /// <summary>Starts the game, and then publishes a version with a file that it lacks.</summary>
    private void PlayAndPublish()
    {
        Launch();
        start.Packages.Add("Main/Assets/BrennAssets/BinaryData/text.txt", "new")
            .Add("Main/bundles.json", """[{ "builtIn": true }, { "path": "Assets/BrennAssets/BinaryData/text.txt", "builtIn": false }]""");
        start.Packages.Build("1.0.1", settings => settings with { Code = start.Code.Files, Application = null });
        start.Newest.resVersion = "1.0.1";
        start.VersionAnswer = () =>
        {
            replies.Wait();
            return start.NewestReply;
        };
    }

    /// <summary>Holds the server's replies from now on, and returns when the action's request has arrived there.</summary>
    private void Hold(Action request)
    {
        replies.Reset();
        int before = start.Requests.Length;
        request();
        start.Host.WaitUntil(() => start.Requests.Length > before);
    }

    /// <summary>Gives the client some frames to start its requests, releases the replies, and waits for the end of the second update.</summary>
    private void FinishUpdate()
    {
        start.Host.Step(0.01f, 20);
        replies.Set();
        start.Host.WaitUntil(() => Logged("_steps:Done") == 2);
    }

    private int Logged(string end) => start.Host.Entries.Count(entry => entry.Text.EndsWith(end, StringComparison.Ordinal));

    private static string? Content() => AssetsManager.LoadRawFileSync("text")?.GetRawFileText();
}
