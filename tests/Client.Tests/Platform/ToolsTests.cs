using System.Globalization;
using Engine.Application;
using Engine.Hosting;
using Open.Tools;
using Open.Tools.Manager;

namespace Client.Tests.Platform;

public sealed class ToolsTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly NativeRecorder native = NativeRecorder.Register<INativeTools>("com.open.sdk.tools.AndroidPluginTools");

    public void Dispose() => host.Dispose();

    [Fact]
    public void Every_operation_is_one_native_call()
    {
        native.Answers["getBatteryLevel"] = "87%";
        (Action Call, string Expected)[] operations =
        [
            (() => StageTools.ShowDialog("t", "m"), "showMessageBox(null, t, m)"),
            (() => StageTools.FreeDiskSize(), "getFreeDiskSpace()"),
            (() => StageTools.MemoryUsage(), "getMemorySize(null)"),
            (() => StageTools.MemoryAvailable(), "getMemoryAvailable(null)"),
            (() => StageTools.CopyToClipboard("a"), "copyToClipboard(null, a)"),
            (() => StageTools.PasteFromClipboard(), "pasteFromClipboard(null)"),
            (() => StageTools.IsNotchScreen(), "hasNotchInScreen(null)"),
            (() => StageTools.GetOffsetSafeArea(), "getOffsetSafeArea(null)"),
            (() => StageTools.StatusBarHidden(true), "hasNotchInScreen(null)"),
            (() => StageTools.SystemShare("狼&", null, [1, 2]), """shareBySystem(null, {"text":"狼&","url":""}, [1 2], 2)"""),
            (() => StageTools.SystemShare(null, "u", null), """shareBySystem(null, {"text":"","url":"u"}, null, 0)"""),
            (StageTools.Restart, "restartApp(null)"),
            (() => StageTools.CopyAssetsFile("a", "b"), "copyAssetsFile(null, a, b)"),
            (() => StageTools.CopyAssetsFile("a", ""), ""),
            (() => StageTools.CopyAssetsFile(null, "b"), ""),
            (() => StageTools.GetNetState(), "getNetState(null)"),
            (() => StageTools.GetNetworkState(), "getNetworkState(null)"),
            (() => Assert.Equal(87, StageTools.GetBatteryLevel()), "getBatteryLevel()"),
            (() => StageTools.GetCPUInfo(), "getCpuInfo()"),
            (() => StageTools.GetElapsedRealtime(), "getElapsedRealtime()"),
            (() => StageTools.AssetFileExist("a"), "checkAssetsFileExist(null, a)"),
            (() => StageTools.CheckAndroidAppExist("p"), "appIsInstall(null, p)"),
            (() => StageTools.GetAndroidAppSignValue("MD5"), "getAppSignatureValue(null, MD5)"),
        ];
        foreach (var (call, expected) in operations)
        {
            call();
            Assert.Equal(expected, string.Join(" ", native.Take()));
        }

        native.Answers["getBatteryLevel"] = "";
        Assert.Equal(100, StageTools.GetBatteryLevel());
        native.Answers["getCpuInfo"] = "  8 cores";
        Assert.Equal(" 8 cores", StageTools.GetCPUInfo());
        Assert.Equal(Device.Id, StageTools.GetPhoneIdentifier());
    }

    [Fact]
    public void A_dispatched_action_that_queues_itself_runs_once_a_frame()
    {
        int runs = 0;
        MainThreadDispatcher.Init();
        MainThreadDispatcher.Enqueue(Again);
        host.Step(frames: 2);
        Assert.Equal(2, runs);

        void Again()
        {
            if (++runs < 10)
                MainThreadDispatcher.Enqueue(Again);
        }
    }

    [Fact]
    public void Network_changes_reach_all_listeners_on_the_main_thread()
    {
        var received = new List<string>();
        Action<bool, KXNetWorkType> first = (connected, type) => received.Add($"1 {connected} {type} {MainThread.IsCurrent}");
        Action<bool, KXNetWorkType> second = (_, _) => received.Add("2");
        StageTools.AddNetworkListener(first);
        StageTools.AddNetworkListener(second);
        StageTools.AddNetworkListener(second);
        Assert.Equal(["addNetworkListener(null, com.open.sdk.tools.utils.NetConnectManager$OnNetTypeListener)"], native.Take());
        foreach (int type in (int[])[2, 0, -3, -1, -2])
        {
            var thread = new Thread(() => native.Game!.Invoke<object>("onNetTypeChange", type));
            thread.Start();
            thread.Join();
        }

        Assert.Empty(received);
        host.Step();
        Assert.Equal(["1 True WiFi True", "2", "2", "1 True 0 True", "2", "2", "1 True -3 True", "2", "2", "1 False None True",
            "2", "2", "1 False Unknown True", "2", "2"], received);

        StageTools.RemoveNetworkListener(second);
        StageTools.RemoveNetworkListener(first);
        Assert.Empty(native.Take());
        native.Game!.Invoke<object>("onNetTypeChange", 1);
        StageTools.RemoveNetworkListener(second);
        Assert.Equal(["RemoveNetworkListener(com.open.sdk.tools.utils.NetConnectManager$OnNetTypeListener)"], native.Take());
        received.Clear();
        host.Step();
        Assert.Empty(received);
        StageTools.AddNetworkListener(first);
        Assert.Single(native.Take());
    }

    [Fact]
    public void A_dispatched_action_that_throws_delays_the_rest_by_one_frame()
    {
        var ran = new List<int>();
        MainThreadDispatcher.Init();
        MainThreadDispatcher.Init();
        MainThreadDispatcher.Enqueue(null);
        MainThreadDispatcher.Enqueue(() => ran.Add(1));
        MainThreadDispatcher.Enqueue(() => throw new InvalidOperationException());
        MainThreadDispatcher.Enqueue(() => ran.Add(2));
        host.Step();
        Assert.Equal([1], ran);
        host.Step();
        Assert.Equal([1, 2], ran);
    }

    [Fact]
    public void Prices_use_the_culture_s_format_with_the_given_symbol()
    {
        CultureInfo former = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = new CultureInfo("en-US");
        try
        {
            Assert.Equal("€1,234.50", StageTools.FormatMoney(1234.5m, 2, "€"));
            Assert.Equal("¥1,235", StageTools.FormatMoney(1234.6m, 0, "¥"));
            Assert.Throws<ArgumentNullException>(() => StageTools.FormatMoney(1, 2, null!));
        }
        finally
        {
            CultureInfo.CurrentCulture = former;
        }

        Assert.Equal(["€", "US$", "", "", null], ((string?[])["€ 1,99", "US$1.50 ", "12.5", "", null]).Select(StageTools.GetCurrencySymbolForFormatPrice));
    }
}
