using Engine.Tests.Web;
using QUON.Common;

namespace Client.Tests.Startup;

public sealed class StartupFlowTests : IDisposable
{
    private readonly ClientStart start = new();

    public void Dispose() => start.Dispose();

    [Fact]
    public void The_client_goes_from_the_launch_to_the_game()
    {
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Empty(start.Errors());
        Assert.Equal(start.Code.Component, start.Game!.GetType().FullName);
        Assert.Equal(start.Code.BaseName, start.Game.GetType().BaseType!.Assembly.GetName().Name);
        Assert.Equal(["/version?appVersion=1.0.0&platform=android&channel=dev&deviceId=dev%201"], start.Requests);
        Assert.Equal(["LaunchAwake", "LaunchStartBegin", "LaunchStartEnd", "GameStartStateEnterBegin", "GameStartStateEnterFinish",
            "InitSDKBegin", "kx_stage_init_start", "kx_stage_call_init", "kx_stage_received_init_callback", "kx_stage_init_finish", "InitSDKSuccess",
            "LoadingBegin", "LaunchVersionRequest", "BiUpdateCfgStart", "BiUpdateCfgSucceed", "UpdateResOperationBegin",
            "UpdateResOperationUpdateManifestBegin", "UpdateResOperationUpdateManifestSuccess", "UpdateResOperationSuccess",
            "VantileLoad.LoadAssemblies", "LocalFunction", "GameInitState_OnEnter"],
            start.Events.Where(name => !name.StartsWith("LaunchPing", StringComparison.Ordinal)));
        Assert.True(LoadingController.isLoading);
        Assert.Equal("en-US", System.Globalization.CultureInfo.CurrentCulture.Name);

        // The game takes over, and later checks for an update.
        GameStateManager.Instance.AddGameState(new FSMState(GameStateId.GamePlaying));
        GameStateManager.Instance.OnEnterGamePlaying();
        Assert.True(Launcher.Instance!.inited);
        Launcher.Instance.TryToUpdateResource(eReturnLoginReason.ChangeServer);
        start.Events.Clear();
        start.Host.WaitUntil(() => start.Events.Contains("LocalFunction"));
        start.Host.Step(0.1f, 5);
        Assert.Equal(eReturnLoginReason.ChangeServer, Launcher.Instance.ReturnLoginReason);
        Assert.DoesNotContain("GameInitState_OnEnter", start.Events);
        Assert.EndsWith("&serverId=7", start.Requests[^1]);
        Assert.Empty(start.Errors());
    }

    [Theory]
    [InlineData(10000, "InitSDKFail", "Init sdk error!!! 10000")]
    [InlineData(0, "LoadingBegin", "KXPackageInfo is null ~!!!!!!")]
    public void Without_the_platform_sdk_the_start_ends_in_a_dialog_that_restarts(int code, string lastEvent, string error)
    {
        (start.SdkCode, start.PackageInfo) = (code, null);
        start.Launch();
        start.Host.Step(0.1f, 20);
        Assert.Equal((lastEvent, error), (start.Events[^1], Assert.Single(start.Errors())));
        Assert.Equal("ResetMessage|ResetTitle", start.Scene.Shown);
        start.Scene.Dialog.OnMiddleClick();
        Assert.Equal(1, start.Restarts);
    }

    [Fact]
    public void A_device_id_that_cannot_be_saved_does_not_stop_the_start()
    {
        // A folder in the file's place refuses the write, as a full disk does.
        Directory.CreateDirectory(start.Packages.Persistent + "/device.id");
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
    }

    [Fact]
    public void A_refused_version_ends_in_a_dialog_that_restarts()
    {
        start.VersionAnswer = () => ClientStart.Reply("""{"retCode":1004,"retMsg":"too old"}""");
        start.Launch();
        start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
        Assert.Equal("CheckVersionFailed|ResetTitle", start.Scene.Shown);
        Assert.Contains("CheckRemoteVersionFailed", start.Events);
        start.Host.Step(0.1f, 5);
        Assert.True(GameVersion.ValidClientVersion());
        start.CanRestart = false;
        start.Scene.Dialog.OnMiddleClick();
        Assert.Equal("UpdateVersionFailed|ResetTitle", start.Scene.Shown);
        start.CanRestart = true;
        start.Scene.Dialog.OnMiddleClick();
        Assert.Equal((1, false), (start.Restarts, GameVersion.ValidClientVersion()));

        // The cause is gone: the next start succeeds.
        start.VersionAnswer = null;
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
    }

    [Theory]
    [InlineData(EAppUpdateStrategy.ForceUpdate, "UpdateMessage|Update")]
    [InlineData(EAppUpdateStrategy.RecommendUpdate, "UpdateMessage|Continue|Update")]
    public void A_newer_application_is_offered_until_the_player_skips_it(EAppUpdateStrategy strategy, string dialog)
    {
        start.Newest.appUpdateStrategy = (int)strategy;
        start.Newest.appDownloadUrl = ";https://a.example/app;https://b.example/app";
        start.Launch();
        for (int i = 0; i < 2; i++)
        {
            start.Host.WaitUntil(() => start.Scene.Shown.Length > 0);
            Assert.Equal(dialog, start.Scene.Shown);
            if (strategy == EAppUpdateStrategy.ForceUpdate)
                start.Scene.Dialog.OnMiddleClick();
            else
                start.Scene.Dialog.OnRightClick();
        }

        Assert.Equal(["https://a.example/app", "https://a.example/app"], start.Host.OpenedUrls);
        if (strategy == EAppUpdateStrategy.ForceUpdate)
            return;
        start.Scene.Dialog.OnLeftBtnClick();
        start.Host.WaitUntil(() => start.Game != null);
    }

    [Fact]
    public void Changed_code_never_runs_and_is_fetched_again()
    {
        string file = Directory.GetFiles(start.Packages.Streaming + "/Main")
            .Single(path => new FileInfo(path).Length == new FileInfo(start.Code.Files[1]).Length
            && File.ReadAllBytes(path).SequenceEqual(File.ReadAllBytes(start.Code.Files[1])));
        byte[] right = File.ReadAllBytes(file), wrong = [.. right];
        wrong[^1]++;
        File.WriteAllBytes(file, wrong);
        start.Launch();
        start.Host.WaitUntil(() => start.Errors().Length > 0);
        start.Host.Step(0.5f, 20);
        Assert.False(start.Code.IsLoaded);
        Assert.Single(start.Events, name => name == "VantileLoad.LoadAssemblies");
        File.WriteAllBytes(file, right);
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Contains("does not match the manifest", Assert.Single(start.Errors()));
    }

    [Theory]
    [InlineData("*.json")]
    [InlineData("*.bundle")]
    public void A_game_that_can_never_be_loaded_ends_in_the_dialog(string damaged)
    {
        foreach (string file in Directory.GetFiles(start.Packages.Streaming + "/Main", damaged))
            File.WriteAllText(file, "cut");
        start.Launch();
        start.Host.WaitUntil(() => start.Errors().Length > 0);
        start.Host.Step(1.1f, 20);
        Assert.Equal("UpdateVersionFailed|ResetTitle", start.Scene.Shown);
    }

    [Fact]
    public void Without_the_version_service_the_saved_reply_or_else_the_built_in_file_is_used()
    {
        start.VersionAnswer = () => SmallServer.Reply("500 Wrong");
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Equal(GameVersion.EUpdateVersionFrom.LOCAL, GameVersion.GetUpdateVersionFrom());
        start.VersionAnswer = null;
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        start.VersionAnswer = () => SmallServer.Reply("500 Wrong");
        start.Launch();
        start.Host.WaitUntil(() => start.Game != null);
        Assert.Equal(GameVersion.EUpdateVersionFrom.CACHE, GameVersion.GetUpdateVersionFrom());
    }
}
