/*
 * Calls the client's wrappers PluginTool, StageTools and their like, and checks that the desktop's
 * native classes answer behind them. Every test gets its own host, with the native classes
 * registered in the constructor before any wrapper is used. Files, clipboard, network and dialogs
 * are checked by their effects; the remaining methods are mostly called to prove that they exist.
 * Effects that need frames, such as dialogs and messages, are read after a host step.
 */
using Desktop.Native;
using Engine.Application;
using Engine.Hosting;
using Engine.Native;
using Engine.Scene;
using Engine.Ui;
using Open.Tools;

namespace Desktop.Tests.Native;

/// <summary>Tests the desktop plugin and tools through the client's wrappers.</summary>
public sealed class DeviceTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor body, so the host exists when the native
    /// classes are registered.
    /// </summary>
    private readonly HeadlessHost host = new(new HostSettings { Program = AppContext.BaseDirectory, Width = 1280, Height = 720 });

    public DeviceTests() => NativeClasses.Register();

    public void Dispose() => host.Dispose();

    [Fact]
    public void Packaged_files_are_found_and_copied_but_paths_cannot_escape_the_folder()
    {
        Directory.CreateDirectory(Folders.Streaming + "/Main/deep");
        File.WriteAllText(Folders.Streaming + "/Main/a.bytes", "new");
        File.WriteAllText(Folders.Streaming + "/Main/deep/b", "b");
        File.WriteAllText(Folders.Persistent + "/secret", "s");
        PluginTool plugin = PluginTool.instance;
        // A folder doesn't count as a file, and an absolute path out of the packaged folder isn't
        // found although the file exists.
        Assert.Equal((true, false, false),
            (plugin.AssetFileExist("Main/a.bytes"), plugin.AssetFileExist("Main"), plugin.AssetFileExist(Folders.Persistent + "/secret")));

        // The folders cache/ab don't exist yet, so the copy has to create them.
        string target = Path.GetFullPath(Folders.Persistent + "/cache/ab/a");
        plugin.CopyAFile("Main/a.bytes", target);
        // Copying onto an existing file must work too, and the folder listing below shows that no
        // temporary file is left over.
        plugin.CopyAFile("Main/a.bytes", target);
        Assert.Equal("new", File.ReadAllText(target));
        Assert.Equal([target], Directory.GetFiles(Path.GetDirectoryName(target)!));
        Assert.Throws<NativeException>(() => plugin.CopyAFile("Main/missing", target));
        // Climbs out of the packaged folder by "..", and must fail just as the missing file does.
        Assert.Throws<NativeException>(() => plugin.CopyAFile("Main/../../" + Path.GetFileName(Folders.Persistent) + "/secret", target));

        StageTools.CopyAssetsFile("Main/deep/b", target);
        Assert.Equal("b", File.ReadAllText(target));
        plugin.CopyAssets("Main", Folders.Persistent + "/all");
        Assert.True(File.Exists(Folders.Persistent + "/all/deep/b"));
        // The number comes first, then the names by index from 0. Their order isn't fixed, so they
        // are sorted before the comparison.
        Assert.Equal(2, plugin.GetAssetFilesNumber("Main"));
        Assert.Equal(["a.bytes", "deep/b"], new[] { plugin.GetAssetFileName(0), plugin.GetAssetFileName(1) }.Order());
        // A folder counts here, unlike with AssetFileExist, but the parent folder is refused.
        Assert.Equal((true, false), (plugin.HasDataFile("all"), plugin.HasDataFile("..")));
    }

    [Fact]
    public void Disk_memory_battery_and_device_information_are_reported()
    {
        PluginTool plugin = PluginTool.instance;
        // The real values depend on the machine, so only their sign can be checked.
        Assert.True(plugin.GetInstallAssetsSDCardSize() > 0 && plugin.GetSDFreeSize() > 0 && plugin.GetFreeSize() > 0 && StageTools.FreeDiskSize() > 0);
        Assert.True(StageTools.MemoryUsage() > 0 && StageTools.MemoryAvailable() > 0 && StageTools.GetElapsedRealtime() > 0);
        Assert.InRange(StageTools.GetBatteryLevel(), 0, 100);
        Assert.Equal((0, false), (StageTools.GetOffsetSafeArea(), StageTools.IsNotchScreen()));
        Assert.All([plugin.GetAvailMemory(), plugin.GetTotalMemory(), plugin.GetAllMemoryInfo()], text => Assert.Matches(@"^\d+ MB", text));
        Assert.Equal(Device.Id, plugin.GetPhoneSign());
        Assert.Equal((Device.Id, 1), (AndroidUtil.GetAndroidId(), ShowAppInfo.GetAppVersionCode()));
    }

    [Fact]
    public void Plugin_and_tools_share_the_clipboard()
    {
        PluginTool plugin = PluginTool.instance;
        // Written once through the plugin and read through both wrappers, with a letter outside
        // ASCII.
        Assert.True(plugin.CopyToClipboard("狼"));
        Assert.Equal(("狼", "狼"), (plugin.GetFromClipboard(), StageTools.PasteFromClipboard()));
    }

    [Fact]
    public void Restart_asks_the_host_to_restart()
    {
        StageTools.Restart();
        Assert.True(host.RestartAsked);
    }

    [Fact]
    public void Every_other_native_method_that_the_client_calls_exists()
    {
        PluginTool plugin = PluginTool.instance;
        // These calls return nothing to compare. A missing method would show as a "has no method"
        // entry, which the last assertion looks for.
        plugin.Install("a");
        plugin.HitHard();
        plugin.EnableLockScreen();
        plugin.SetScreenBrightness(5);
        plugin.OutPowerSaving(5);
        StageTools.SystemShare("t", "u", null);
        Assert.Equal((true, false, -1, 1), (plugin.Init(), plugin.HasViberator(), plugin.GetScreenBrightness(), plugin.GetBundleVersionCode()));
        Assert.Equal((App.Identifier, App.Version, Device.ProcessorKind), (plugin.GetBundleId(), plugin.GetBundleVersion(), plugin.GetMobileCPUInfo()));
        Assert.Equal((Device.ProcessorKind, false, ""),
            (StageTools.GetCPUInfo(), StageTools.CheckAndroidAppExist("a"), StageTools.GetAndroidAppSignValue("MD5")));
        Assert.Equal(Folders.Persistent, plugin.GetSysPath());
        Assert.DoesNotContain(host.Entries, entry => entry.Text.Contains("has no method"));
    }

    [Fact]
    public void A_network_change_is_reported_once_after_it_has_settled()
    {
        var received = new List<KXNetWorkType>();
        StageTools.AddNetworkListener((_, type) => received.Add(type));
        Assert.Equal(KXNetWorkType.WiFi, StageTools.GetNetworkState());
        host.Reachability = Reachability.None;
        // Both checks are started without awaiting them, so they overlap, as when the system
        // reports one change twice.
        DeviceTools.Network!.CheckAfterSettling().Forget();
        DeviceTools.Network.CheckAfterSettling().Forget();
        host.Step(1, 2);
        host.WaitUntil(() => received.Count > 0);
        // More time passes after the first report, so that a second one would be noticed.
        host.Step(1, 3);
        Assert.Equal([KXNetWorkType.None], received);
        // Both wrappers express the missing network as -1.
        Assert.Equal((-1, -1), (StageTools.GetNetState(), PluginTool.instance.GetNetState()));
    }

    [Fact]
    public void A_dialog_stays_open_until_a_button_sends_its_message()
    {
        // The object's name contains a dot. "Game.Menu.Yes" must therefore be split at the last
        // dot, into the object Game.Menu and the method Yes.
        Listener listener = new SceneObject("Game.Menu").Add<Listener>();
        string longText = string.Join("\n", Enumerable.Repeat("资源更新失败", 50));
        PluginTool.instance.AndroidMessDoubleButton("提示", longText, "取消", "重试", "Game.Menu.No", "Game.Menu.Yes");
        // Opens a second dialog while the first waits. Its OK button must close only itself and
        // send nothing to the listener.
        StageTools.ShowDialog("", "Second");
        host.Step();
        host.Click("OK");
        Assert.Equal("", listener.Pressed);
        host.Click("重试");
        host.Step();
        Assert.Equal("yes", listener.Pressed);

        // Without a dot the text names no object and method, which is reported once the button is
        // pressed.
        PluginTool.instance.AndroidMess("t", "m", "b", "nowhere");
        host.Step();
        host.Click("b");
        Assert.Contains(host.Entries, entry => entry.Text.Contains("\"nowhere\" is invalid"));
        PluginTool.instance.AndroidShowProgressDialog("Loading", "1");
        // The second call updates the progress dialog instead of adding another. The two labels
        // found also show that the earlier dialogs are gone.
        PluginTool.instance.AndroidShowProgressDialog("Loading", "2");
        host.Step();
        Assert.Equal(["Loading", "2"], SceneObject.FindAll<Label>().Select(label => label.Text));
        PluginTool.instance.AndroidCancleProgressDialog();
        host.Step();
        Assert.Empty(SceneObject.FindAll<Label>());
    }

    private sealed class Listener : StageBehaviour
    {
        public string Pressed { get; private set; } = "";

        /// <summary>
        /// Appends the argument, so the expected "yes" also proves that the message carries an
        /// empty text.
        /// </summary>
        private void Yes(string text) => Pressed = "yes" + text;

        private void No(string text) => Pressed = "no" + text;
    }
}
