using Client.Tests.Resources;
using Engine.Hosting;
using NAudio.Wave;

namespace Audio.Tests;

/// <summary>The start and the banks, from packages that the builder made.</summary>
public sealed class LoaderTests : IDisposable
{
    private const string Assets = "Main/Assets/BrennAssets/", TemplatePath = Assets + "PanelTemplate/soundmanager.template";

    private const string Registry = """
        { "Mappings": [
          { "AssetKey": "Bank_Music", "SoundIDs": ["music"], "Preload": true, "Persistent": true },
          { "AssetKey": "Bank_SFX", "SoundIDs": ["click", "clipless"] },
          { "AssetKey": "Missing", "SoundIDs": ["lost"] },
          { "AssetKey": "Limit", "SoundIDs": ["no bank"] } ] }
        """;

    private readonly GamePackages packages = new();
    private HeadlessHost host = null!;

    private IEnumerable<string> Problems => host.Entries.Where(entry => entry.Kind != LogKind.Info).Select(entry => entry.Text.Replace(Utility.LogTitle, ""));

    public void Dispose()
    {
        host?.Dispose();
        packages.Dispose();
    }

    [Fact]
    public void Banks_are_preloaded_or_loaded_once_on_demand_and_loaded_again_after_an_idle_unload()
    {
        Start();
        host.WaitUntil(() => NuvoAudio.IsAudioAssetLoaded("Bank_Music"));
        Assert.True(NuvoAudio.Play("music").IsCompleted);
        var target = new SceneObject("target");
        Task<IAudioPlayer>[] plays = [NuvoAudio.Play("click", target.Transform), NuvoAudio.Play("click"), NuvoAudio.Play("click")];
        EngineObject.Destroy(target);
        Assert.False(plays[0].IsCompleted || NuvoAudio.IsAudioAssetLoaded("Bank_SFX"));

        // The bank's group, read from content, allows two plays.
        Assert.Equal([true, true, false], Finish(Task.WhenAll(plays)).Select(play => play.IsActive));
        varn.AssetRequest request = SoundManagerLoader.Instance!.GetOrCreateAssetTrace("Bank_SFX").assetRequest!;
        Assert.Equal(1, request.refCount);
        Assert.False(new SoundID("clipless").IsValid());

        SoundManagerLoader.Instance.RemoveSoundTrace("click", 1);
        host.Step(1, 70);
        Assert.Equal((0, false), (request.refCount, NuvoAudio.IsAudioAssetLoaded("Bank_SFX")));
        Finish(NuvoAudio.Play("click"));
        host.Step(0.1f);
        Assert.InRange(host.Sound.Max(), 0.45f, 0.55f);
    }

    [Theory]
    [InlineData("lost", "[NuvoAudio] Failed to load AudioAsset: missing")]
    [InlineData("no bank", "[NuvoAudio] Asset at limit is not an AudioAsset!")]
    public void A_bank_that_fails_to_load_gives_the_empty_handle_and_is_tried_again(string id, string message)
    {
        Start();
        Assert.Same(Empty.AudioPlayer, Finish(NuvoAudio.Play(id)));
        Assert.False(Finish(NuvoAudio.LoadAudioAsset(id)));
        Assert.Equal(2, Problems.Count(text => text == message));
        Assert.True(Finish(NuvoAudio.Play("music")).IsActive);
    }

    [Fact]
    public void The_play_that_loads_a_bank_is_told_when_the_bank_lacks_its_sound()
    {
        Start();
        Assert.Same(Empty.AudioPlayer, Finish(NuvoAudio.Play("clipless")));
        Assert.Contains("[NuvoAudio] AudioAsset 'Bank_SFX' is loaded but SoundID 'clipless' not found in bank!", Problems);
    }

    [Fact]
    public void Unloading_everything_ends_a_running_load_and_its_late_result_is_dropped()
    {
        Start();
        Task<IAudioPlayer> play = NuvoAudio.Play("click");
        varn.AssetRequest request = SoundManagerLoader.Instance!.GetOrCreateAssetTrace("Bank_SFX").assetRequest!;
        SoundManagerLoader.Instance.UnloadAllAssets();
        Assert.Same(Empty.AudioPlayer, Finish(play));
        host.WaitUntil(() => request.isDone);
        Assert.Empty(SoundManagerLoader.Instance.AudioBank);
        Assert.Equal(0, request.refCount);
    }

    [Fact]
    public void A_second_start_only_warns_until_the_loader_is_disposed_and_then_replaces_the_manager()
    {
        Start();
        Finish(SoundManagerLoader.Init());
        Assert.Contains("[NuvoAudio] SoundManagerLoader already initialized or initializing.", Problems);
        IAudioPlayer old = Finish(NuvoAudio.Play("music"));
        old.AsDominator().QuietOthers(0.1f, 0);

        SoundManagerLoader.Instance!.Dispose();
        Finish(SoundManagerLoader.Init());

        Assert.False(old.IsActive);
        Assert.Single(SceneObject.FindAll<SoundManager>());
        Finish(NuvoAudio.Play("music"));
        host.Step(0.1f);
        Assert.InRange(host.Sound.Max(), 0.45f, 0.55f);
    }

    [Fact]
    public void A_start_after_a_forced_unload_replaces_the_manager_that_has_lost_its_sounds()
    {
        Start();
        Finish(NuvoAudio.LoadAudioAsset("music"));
        Assert.True(SoundManagerLoader.Instance!.TryGetEntity("music", out IAudioEntity? music));
        ((AudioEntity)music).SeamlessLoop = true;
        Finish(NuvoAudio.Play("music"));
        host.Step(0.1f);
        BrennAsset.BrennAssets.GetDefaultPackage()!.ForceUnloadAllAssets();
        host.Step(0.1f, 3);
        Assert.Empty(Problems);

        Task start = SoundManagerLoader.Init();
        // Another caller doesn't interrupt it.
        SoundManagerLoader.Init();
        Finish(start);
        Finish(NuvoAudio.Play("music"));
        host.Step(0.1f);
        Assert.InRange(host.Sound.Max(), 0.45f, 0.55f);
    }

    [Fact]
    public void The_manager_can_be_restarted_after_its_package_was_force_unloaded_in_the_middle_of_a_load_or_a_start()
    {
        Start();
        Finish(NuvoAudio.Play("music")).AsDominator().QuietOthers(0.1f);
        Task<IAudioPlayer> play = NuvoAudio.Play("click");
        BrennAsset.ResourcePackage package = BrennAsset.BrennAssets.GetDefaultPackage()!;
        package.ForceUnloadAllAssets();
        Assert.Same(Empty.AudioPlayer, Finish(play));
        int problems = Problems.Count();
        // Long enough for the ducking to end, which finds no mixer any more.
        host.Step(0.1f, 20);

        SoundManagerLoader.Instance!.Dispose();
        Task cancelled = SoundManagerLoader.Init();
        SoundManagerLoader.Instance!.Dispose();
        package.ForceUnloadAllAssets();
        Finish(Task.WhenAll(cancelled, SoundManagerLoader.Init()));

        Finish(NuvoAudio.Play("music"));
        host.Step(0.1f);
        Assert.InRange(host.Sound.Max(), 0.45f, 0.55f);
        Assert.Empty(Problems.Skip(problems));
    }

    [Theory]
    [InlineData(null, "[NuvoAudio] Failed to load SoundManager template from path: soundmanager")]
    [InlineData("""{ "name": "Bare" }""", "[NuvoAudio] SoundManager component not found on template!")]
    public void After_a_failed_start_the_facade_throws_and_the_start_can_be_repeated(string? template, string message)
    {
        Start(template);
        Finish(SoundManagerLoader.Init());
        Assert.Equal(2, Problems.Count(text => text == message));
        Assert.False(SoundManagerLoader.IsInitialized);
        Assert.Throws<NuvoAudioException>(() => NuvoAudio.Stop("click"));
        Assert.IsType<NuvoAudioException>(NuvoAudio.Play("click").Exception?.InnerException);
    }

    [Fact]
    public void A_template_without_references_names_the_first_and_plays_nothing()
    {
        Start("""{ "components": [ { "type": "Tovin.NuvoAudio.Runtime.SoundManager" } ] }""");
        Assert.Equal(["Please assign NuvoAudioMixer in SoundManager.template", "[NuvoAudio] AudioAsset registry TextAsset is null!"], Problems);
        Assert.Same(Empty.AudioPlayer, Finish(NuvoAudio.Play("click")));
        NuvoAudio.SetEffect(Effect.LowPass(300)).ForSeconds(1);
        NuvoAudio.SetVolume(0.5f, 1);
        NuvoAudio.Stop(NuvoAudioType.All);
    }

    [Fact]
    public void An_unreadable_registry_counts_as_empty()
    {
        Start(registry: "{ \"Mappings\": [");
        Assert.True(SoundManagerLoader.IsInitialized);
        Assert.StartsWith("[NuvoAudio] AudioAsset registry is not readable: ", Assert.Single(Problems));
        Assert.Same(Empty.AudioPlayer, Finish(NuvoAudio.Play("music")));
    }

    private static string Bank(string group, params string[] ids)
    {
        IEnumerable<string> entities = ids.Select(id =>
            $$"""{ "ID": "{{id}}", "AudioType": "SFX", "MasterVolume": 1, "Pitch": 1, "Clips": [ { "AudioClip": "@{{id}}.wav" } ] }""");
        return $$"""{ "type": "Tovin.NuvoAudio.Data.AudioAsset", "fields": { "Group": {{group}}, "Entities": [ {{string.Join(',', entities)}} ] } }""";
    }

    private static byte[] Wave()
    {
        var file = new MemoryStream();
        using (var writer = new WaveFileWriter(file, new WaveFormat(48000, 1)))
        {
            for (int i = 0; i < 48000; i++)
                writer.WriteSample(0.5f * MathF.Sin(i * 0.05f));
        }

        return file.ToArray();
    }

    private void Start(string? template = SoundRig.Template, string registry = Registry)
    {
        if (template != null)
            packages.Add(TemplatePath, template);
        foreach (var (path, content) in SoundRig.ManagerFiles(tracks: 4, registry))
            packages.Add(Assets + "Audio/manager/" + path, content);
        packages
            .Add("Main/bundles.json", """[ { "builtIn": true, "alone": true } ]""")
            .Add(Assets + "Audio/clips/music.wav", Wave())
            .Add(Assets + "Audio/clips/click.wav", Wave())
            .Add(Assets + "ScriptObject/bank_music.data", Bank("null", "music"))
            .Add(Assets + "ScriptObject/bank_sfx.data", Bank("\"@limit.data\"", "click", "clipless"))
            .Add(Assets + "ScriptObject/limit.data", """
                { "type": "Tovin.NuvoAudio.DefaultPlaybackGroup", "fields": { "_maxPlayableCount": { "Value": 2 }, "_ignoreCombFilteringIfSameFrame": true } }
                """)
            .Add("Corvo/bundles.json", """[ { "builtIn": true } ]""")
            .Add("Corvo/Assets/BrennAssets/BinaryData/table.dat", "table")
            .Build();
        host = packages.Start();
        Finish(SoundManagerLoader.Init());
    }

    private void Finish(Task task) => host.WaitUntil(() => task.IsCompleted);

    private T Finish<T>(Task<T> task)
    {
        Finish((Task)task);
        return task.Result;
    }
}
