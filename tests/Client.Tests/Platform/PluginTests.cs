using Engine.Application;
using Engine.Hosting;
using Engine.Native;

namespace Client.Tests.Platform;

public sealed class PluginTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly NativeRecorder native = NativeRecorder.Register<INativePlugin>(PluginTool.PluginName);

    public void Dispose() => host.Dispose();

    [Fact]
    public void Every_operation_is_one_native_call()
    {
        PluginTool plugin = PluginTool.instance;
        Assert.Same(plugin, PluginTool.instance);
        Assert.Equal(["Init()"], native.Take());
        native.Answers["GetSDCardPath"] = "/card";
        (Action Call, string Expected)[] operations =
        [
            (() => plugin.Init(), "Init()"),
            (() => plugin.AssetFileExist("a"), "FileExist(a)"),
            (() => plugin.HasDataFile("a"), "DataExist(a)"),
            (() => plugin.GetAssetFilesNumber("a"), "BeginCopyDataFiles(a)"),
            (() => plugin.GetAssetFileName(3), "GetNeedCopyFileName(3)"),
            (() => plugin.CopyAFile("a", "b"), "CopyAFile(a, b)"),
            (() => plugin.CopyAssets("a", "b"), "CopyAssets(a, b)"),
            (() => plugin.Install("a"), "InstallApk(a)"),
            (() => plugin.HasViberator(), "HasViberator()"),
            (plugin.HitHard, "HitHard()"),
            (() => plugin.GetMobileCPUInfo(), "GetCpuInfo()"),
            (() => plugin.AndroidMess("t", "m", "b", "f"), "Mess(t, m, b, f)"),
            (() => plugin.AndroidMessDoubleButton("t", "m", "c", "o", "cf", "of"), "MessDoubleButton(t, m, c, o, cf, of)"),
            (() => plugin.AndroidShowProgressDialog("t", "m"), "ShowProgressDialog(t, m)"),
            (plugin.AndroidCancleProgressDialog, "CancleProgressDialog()"),
            (() => plugin.GetBundleId(), "GetBundleId()"),
            (() => plugin.GetBundleVersion(), "GetBundleVersion()"),
            (() => plugin.GetBundleVersionCode(), "GetBundleVersionCode()"),
            (() => plugin.GetSDCardPath(), "GetSDCardPath()"),
            (() => plugin.GetSysPath(), "GetSysPath()"),
            (() => plugin.GetSDFreeSize(), "GetSDCardPath() GetSDFreeSize(/card)"),
            (() => plugin.GetFreeSize(), "GetFreeSize()"),
            (() => plugin.GetInstallAssetsSDCardSize(), "GetInstallAssetsSDCardSize()"),
            (() => plugin.GetNetState(), "GetNetState()"),
            (() => Assert.True(plugin.CopyToClipboard("a")), "CopyTextToClipboard(a)"),
            (() => plugin.GetFromClipboard(), "GetTextFromClipboard()"),
            (plugin.EnableLockScreen, "EnableLockScreen()"),
            (() => plugin.GetAvailMemory(), "GetAvailMemory()"),
            (() => plugin.GetTotalMemory(), "GetTotalMemory()"),
            (() => plugin.GetAllMemoryInfo(), "GetMemInfo()"),
            (() => plugin.GetScreenBrightness(), "getScreenBrightness()"),
            (() => plugin.SetScreenBrightness(9), "setBrightness(9)"),
            (() => plugin.EntryPowerSaving(2), "setBrightness(2)"),
            (() => plugin.OutPowerSaving(5), "resetBrightness()"),
            (() => plugin.GetPhoneSign(), "getPhoneSign()"),
        ];
        foreach (var (call, expected) in operations)
        {
            call();
            Assert.Equal(expected, string.Join(" ", native.Take()));
        }

        native.Answers["GetSDCardPath"] = "";
        Assert.Equal((0, false, false), (plugin.GetSDFreeSize(), plugin.CopyToClipboard(""), plugin.CopyToClipboard(null)));
        Assert.Equal(["GetSDCardPath()"], native.Take());
    }

    [Fact]
    public void Native_errors_return_a_fallback_or_throw_depending_on_the_operation()
    {
        PluginTool plugin = PluginTool.instance;
        foreach (var method in typeof(INativePlugin).GetMethods())
            native.Answers[method.Name] = new InvalidOperationException("broken");
        Assert.False(plugin.Init());
        Assert.Equal((0, 0, 0, -1), (plugin.GetBundleVersionCode(), plugin.GetSDFreeSize(), plugin.GetFreeSize(), plugin.GetNetState()));
        Assert.Equal((false, "", Device.Id), (plugin.CopyToClipboard("a"), plugin.GetFromClipboard(), plugin.GetPhoneSign()));
        plugin.SetScreenBrightness(1);
        plugin.OutPowerSaving(1);
        Assert.Equal(2, host.Entries.Count(entry => entry.Kind == LogKind.Error && entry.Text.StartsWith("exception===")));
        Assert.Single(host.Entries, entry => entry.Text.StartsWith("PluginTool:GetPhoneSign is "));
        Assert.Throws<NativeException>(() => plugin.AssetFileExist("a"));
        Assert.Throws<NativeException>(() => plugin.GetInstallAssetsSDCardSize());
    }

    [Fact]
    public void Creating_the_plugin_is_retried_after_a_failure()
    {
        NativeSide.Register(PluginTool.PluginName, () => throw new InvalidOperationException("not yet"));
        Assert.Throws<NativeException>(() => PluginTool.instance);
        NativeRecorder later = NativeRecorder.Register<INativePlugin>(PluginTool.PluginName);
        PluginTool.instance.HitHard();
        Assert.Equal(["HitHard()"], later.Take());
    }

    [Fact]
    public void Files_are_copied_and_listed_without_the_native_side()
    {
        string root = Folders.Persistent + "/files";
        Directory.CreateDirectory(root + "/b");
        File.WriteAllText(root + "/a.txt", "new");
        File.WriteAllText(root + "/b/c", "old");
        Assert.True(PluginTool.instance.CopyFile(root + "/a.txt", root + "/b/c"));
        Assert.True(PluginTool.instance.CopyFile(root + "/a.txt", root + "/d/e"));
        Assert.False(PluginTool.instance.CopyFile(root + "/missing", root + "/d/f"));
        Assert.Equal("new", File.ReadAllText(root + "/b/c"));

        List<string>? files = null, same = [];
        PluginTool.GetAllFilesByRecursion(ref files, "");
        Assert.Null(files);
        PluginTool.GetAllFilesByRecursion(ref files, root);
        PluginTool.GetAllFilesByRecursion2(ref same, root);
        Assert.Equal(root + "/a.txt", files![0]);
        Assert.Equal([root + "/a.txt", root + "/b/c", root + "/d/e"], files.Order(StringComparer.Ordinal));
        Assert.Equal(files.Order(), same!.Order());
        Assert.Equal(Folders.Persistent + "/", PluginTool.instance.GetResPath());
    }

    [Fact]
    public void RestartOrKillApp_quits_on_desktop()
    {
        ApplicationUtility.RestartAndroid();
        ApplicationUtility.KillIOS();
        Assert.False(host.QuitAsked);
        ApplicationUtility.RestartOrKillApp();
        Assert.Equal((true, false), (host.QuitAsked, host.RestartAsked));
    }

    [Fact]
    public void Relaunch_starts_the_launch_intent_and_kills_the_process()
    {
        var calls = new List<string>();
        NativeSide.Register("activity", () => new Phone(calls));
        NativeSide.Register("android.os.Process", () => new Phone(calls));
        ApplicationUtility.Relaunch(NativeSide.Create("activity"));
        Assert.Equal([$"getLaunchIntentForPackage {App.Identifier}", "setFlags 268468224", "startActivity", "finish", "killProcess 77"], calls);
    }

    /// <summary>Activity, package manager, intent and process in one.</summary>
    private sealed class Phone(List<string> calls)
    {
        public NativeObject getPackageManager() => NativeSide.Create("activity");

        public NativeObject getLaunchIntentForPackage(string id) => Note($"getLaunchIntentForPackage {id}");

        public NativeObject setFlags(int flags) => Note($"setFlags {flags}");

        public void startActivity(NativeObject intent) => Note("startActivity");

        public void finish() => Note("finish");

        public int myPid() => 77;

        public void killProcess(int id) => Note($"killProcess {id}");

        private NativeObject Note(string call)
        {
            calls.Add(call);
            return NativeSide.Create("activity");
        }
    }
}
