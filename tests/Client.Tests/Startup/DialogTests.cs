using Engine.Hosting;
using QUON.Downloader;

namespace Client.Tests.Startup;

public sealed class DialogTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly List<string> calls = [];

    public void Dispose() => host.Dispose();

    [Fact]
    public void Each_state_has_its_dialog_or_tip()
    {
        var scene = new LaunchScene();
        var states = new List<object?>();
        SDKBIBridge.SendBIEventAction = (name, parameters) => states.Add(name + parameters!["state"]);
        Action a = Note("a"), b = Note("b"), c = Note("c");
        (UpdateControlState State, object?[] Arguments, string Shown)[] dialogs =
        [
            (UpdateControlState.CC_CheckVersionFail, [a, "why"], "CheckVersionFailed|ResetTitle"),
            (UpdateControlState.CC_UpdateVersionFailed, [a, "why"], "UpdateVersionFailed|ResetTitle"),
            (UpdateControlState.CC_ForceUpgrade, [a, 0, "1.2"], "UpdateMessage|Update"),
            (UpdateControlState.CC_ForceUpgrade, [a, 7, "1.2"], "UpdateMessage\nUpdateSizeMessage|Update"),
            (UpdateControlState.CC_CanUpgrade, [a, b, 0, "1.2"], "UpdateMessage|Continue|Update"),
            (UpdateControlState.CC_ResSizeMore, [a, b, 5_000_000L], "UpdateOverSize|Exit|Update"),
            (UpdateControlState.CC_NotEnoughSpace, [a, b], "NotEnoughSpace|Exit|Update"),
            (UpdateControlState.CC_DownApplicationFailed, [a, "why"], "DownApplicationFailed|Exit"),
            (UpdateControlState.CC_OpenMiniSelectUI, [a, b, c], "|Mini4G|MiniAll|MiniWifi"),
            (UpdateControlState.CC_UpdateResFail, [a, b, -22512], "system_errorcode_22512|Exit|Update"),
            (UpdateControlState.CC_RestartApp, [a], "RestartMessage|RestartTitle"),
            (UpdateControlState.CC_ResetApp, [a], "ResetMessage|ResetTitle"),
            (UpdateControlState.CC_CFG_CDN_404_TESTMODE, [a, b], "CfgVersionDifferent|Exit|Continue"),
            (UpdateControlState.CC_LoadConf, [], "CfgVersionDifferent|Exit|Continue"),
        ];
        foreach (var (state, arguments, shown) in dialogs)
        {
            scene.Update.ShowMessage(state, arguments);
            Assert.Equal(shown, scene.Shown);
        }

        Assert.Equal(dialogs.Select(dialog => "UpdateControlShowMessage" + dialog.State), states);
        (UpdateControlState, object?[], string)[] tips =
            [(UpdateControlState.CC_Install, [], "InstallRes"), (UpdateControlState.CC_CheckRes, [2], "CheckRes"),
            (UpdateControlState.CC_CheckRes, [1], "CheckResComplete"), (UpdateControlState.CC_CheckRes, [0], "CheckResComplete")];
        foreach (var (state, arguments, tip) in tips)
        {
            scene.Update.ShowMessage(state, arguments);
            Assert.Equal(tip, scene.Screen.m_Tips!.Text);
        }
    }

    [Fact]
    public void A_button_hides_the_dialog_before_it_acts()
    {
        var scene = new LaunchScene();
        UpdateDialogController dialog = UpdateDialogController.Instance!;
        Assert.Same(scene.Dialog, dialog);
        dialog.ShowDialog("old", "x", Note("old"));
        dialog.SetTitle("title");
        dialog.ShowDialog("new", "l", "m", "r", Note("l"), () =>
        {
            Assert.Equal("", scene.Shown);
            dialog.ShowDialog("again", "x", () => throw new InvalidOperationException("wrong"));
        }, Note("r"));
        Assert.Equal(("new|l|m|r", ""), (scene.Shown, dialog.m_Title!.Text));
        dialog.OnMiddleClick();
        Assert.Equal("again|x", scene.Shown);
        dialog.OnMiddleClick();
        Assert.Equal("", scene.Shown);
        Assert.Contains("wrong", Assert.Single(host.Entries).Text);
        dialog.OnRightClick();
        Assert.Empty(calls);
        SDKtoLua.ShowTwoBtnDialog("m", "t", "l", "r", Note("l"), Note("r"));
        Assert.Equal("t", dialog.m_Title.Text);
        dialog.OnLeftBtnClick();
        Assert.Equal(["l"], calls);
    }

    [Fact]
    public void Download_and_unzip_progress_show_in_the_tip_and_the_bar()
    {
        var scene = new LaunchScene();
        scene.Screen.Show(loadingScene: false, LoadingController.ELoadingType.StaticUI);
        scene.Update.SetAppDownLoadInfo(512 * 1024, 1024 * 1024);
        Assert.Equal(("512KB/1.0MB", "50%"), (scene.Screen.m_Tips!.Text, scene.Screen.m_PercentV!.Text));
        scene.Update.SetUnzipInfo(3, 4);
        Assert.Equal(("UnzipConfig", "75%"), (scene.Screen.m_Tips.Text, scene.Screen.m_PercentV.Text));
    }

    [Fact]
    public void The_speed_goes_when_nothing_has_arrived_for_two_seconds()
    {
        var scene = new LaunchScene();
        using DownloaderManager downloader = DownloaderManager.Create(1);
        downloader.AddTaskData("http://127.0.0.1/", "missing", null, 100, null, checkHash: false, resume: false, null, null, putFirst: false);
        downloader.Ready();
        scene.Update.RegisterDownLoaderMgr(downloader);
        Assert.Equal(["DownProgress", "DownProgress", "DownStalled", "DownStalled"], Enumerable.Range(0, 4).Select(_ => TipAfterASecond()));
        // Files that were there before count as progress.
        downloader.SetOffset(1, 50);
        Assert.Equal("DownProgress", TipAfterASecond());

        host.Step(2);
        using DownloaderManager next = DownloaderManager.Create(1);
        next.AddTaskData("http://127.0.0.1/", "next", null, 100, null, checkHash: false, resume: false, null, null, putFirst: false);
        next.Ready();
        scene.Update.RegisterDownLoaderMgr(next);
        Assert.Equal("DownProgress", TipAfterASecond());

        string TipAfterASecond()
        {
            scene.Update.SetDownLoadInfo();
            host.Step(1);
            return scene.Screen.m_Tips!.Text;
        }
    }

    private Action Note(string text) => () => calls.Add(text);
}
