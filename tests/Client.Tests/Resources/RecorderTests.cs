using BrennAsset;
using Engine.Hosting;
using QUON.Resource;
using varn;

namespace Client.Tests.Resources;

public sealed class RecorderTests : IDisposable
{
    private readonly GamePackages packages = new();

    public void Dispose() => packages.Dispose();

    [Fact]
    public void The_recorder_saves_each_used_asset_and_bundle_once()
    {
        using HeadlessHost host = Begin();
        Assert.False(ResourceRecorder.SaveRecord());
        ResourceRecorder.RecordAsset(Services, Info("hero"));
        ResourceRecorder.StartMiniRecord();
        ResourceRecorder.RecordAsset(Services, Info("hero"));
        ResourceRecorder.RecordAsset(Services, Info("hero"));
        Assert.True(ResourceRecorder.dirty);
        Assert.True(ResourceRecorder.SaveRecord());
        ResourceRecorder.ClearData();
        Assert.True(ResourceRecorder.CheckAssetIsMiniRes("Assets/BrennAssets/ScriptObject/hero.data"));
        Assert.True(ResourceRecorder.CheckBundleIsMiniRes("main_assets_brennassets_scriptobject_texts.bundle"));
        Assert.False(ResourceRecorder.CheckBundleIsMiniRes(""));
        Assert.Equal((1, 2), (ResourceRecorder.GetMiniRecordData()!.assetPaths.Count, ResourceRecorder.GetMiniRecordData()!.bundlePaths.Count));
        Assert.StartsWith("{\n    \"assetPaths\": [", File.ReadAllText(packages.Persistent + "/Sandbox/Record/mini_res_list.txt"));
    }

    [Fact]
    public void The_recorder_window_is_centred_horizontally()
    {
        using var host = new HeadlessHost();
        Assert.Equal(365, ResourceRecorder.GetInstance().rect.X);
    }

    [Fact]
    public void A_new_recording_replaces_the_earlier_one_of_its_tag()
    {
        using HeadlessHost host = Begin();
        LazyResourceRecorder recorder = LazyResourceRecorder.GetInstance();
        Assert.False(recorder.SaveRecord());
        Record("Hero", "a", "b");
        Record("Map", "a");
        Record("Hero", "a");
        recorder.ClearData();
        Assert.Equal(["Map", "Hero"], recorder.GetLazyTagList("a")!);
        Assert.Null(recorder.GetLazyTagList("b"));
        Assert.Single(LazyResourceRecorder.LazyRecordData!.bundlePaths);

        void Record(string tag, params string[] bundles)
        {
            recorder.StartRecord(tag);
            Array.ForEach(bundles, LazyResourceRecorder.RecordBundle);
            Assert.True(recorder.SaveRecord());
        }
    }

    [Fact]
    public void Debug_reports_and_commands_serialize_only_their_fields()
    {
        var package = new DebugPackageData { PackageName = "Main", ProviderInfos = { new() { PackageName = "Main", AssetPath = "a" } } };
        var report = new DebugReport { FrameCount = 3, PackageDatas = { package } };
        DebugReport read = DebugReport.Deserialize(DebugReport.Serialize(report))!;
        Assert.Equal((3, "a", ""), (read.FrameCount, read.PackageDatas[0].ProviderInfos[0].AssetPath, read.PackageDatas[0].ProviderInfos[0].PackageName));
        Assert.Equal("x", RemoteCommand.Deserialize(RemoteCommand.Serialize(new() { CommandParam = "x" }))!.CommandParam);
    }

    private static IBundleServices Services => ResourceCore.GetInstance().MainPackage.GetAssetSystemImpl()!.BundleServices;

    private static AssetInfo Info(string name) => ResourceCore.GetInstance().MainPackage.GetAssetInfo(name, ResourceType.ScriptObject);

    private HeadlessHost Begin()
    {
        packages.Add("Main/Assets/BrennAssets/ScriptObject/hero.data", Card.Source(1, note: "@place.txt"))
            .Add("Main/Assets/BrennAssets/ScriptObject/texts/place.txt", "").Build();
        return packages.Start();
    }
}
