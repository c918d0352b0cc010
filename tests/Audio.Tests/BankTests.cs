namespace Audio.Tests;

public sealed class BankTests() : AudioTest(registry: Registry)
{
    private const string Registry = """
        { "Mappings": [ null, { "AssetKey": "Empty" },
          { "AssetKey": "First", "SoundIDs": ["shared", "a", "absent", null] },
          { "AssetKey": "Second", "SoundIDs": ["shared", "b"] },
          { "AssetKey": "Kept", "SoundIDs": ["c"], "Persistent": true } ] }
        """;

    [Fact]
    public void The_first_mapping_wins_and_lookups_are_case_sensitive()
    {
        Assert.True(NuvoAudio.TryGetAudioAssetKey("shared", out string? key));
        Assert.Equal("First", key);
        Assert.False(NuvoAudio.TryGetAudioAssetKey("A", out _) || NuvoAudio.TryGetAudioAssetKey(default, out _));
        Assert.Equal(["shared", "b"], NuvoAudio.GetSoundIDsInAsset("Second"));
        Assert.Empty(NuvoAudio.GetSoundIDsInAsset("second").Concat(NuvoAudio.GetSoundIDsInAsset("Empty")));
    }

    [Fact]
    public void A_play_after_the_loader_was_disposed_gives_the_empty_handle_and_loads_no_bank()
    {
        Rig.Loader.Dispose();
        Task<IAudioPlayer> play = NuvoAudio.Play("a");
        Assert.True(play.IsCompleted);
        Assert.Same(Empty.AudioPlayer, play.Result);
        Assert.Empty(TakeLog());
    }

    [Fact]
    public void A_bank_is_unloaded_49_seconds_after_its_last_traced_play_unless_persistent_or_never_traced()
    {
        AddBank("First", "a");
        AddBank("Second", "b");
        AddBank("Kept", "c");
        Trace("c", 1, 1);
        Trace("b", 0, 0);
        Trace("a", 1, 1);
        Rig.Host.Step(48);
        Rig.Loader.AddSoundTrace("a", 2);
        Rig.Host.Step(60);
        Assert.Equal((4, 1), Rig.Loader.GetLoadedAssetsInfo()["First"]);

        Rig.Loader.RemoveSoundTrace("a", 2);
        Rig.Host.Step(48.5f);
        Rig.Loader.RemoveSoundTrace("a", 7);
        Assert.True(new SoundID("a").IsValid());
        Rig.Host.Step(0.5f);
        Assert.False(new SoundID("a").IsValid());
        Assert.Equal(["Second", "Kept"], Rig.Loader.GetLoadedAssetsInfo().Keys);
    }

    [Theory]
    [InlineData("First", 800)]
    [InlineData("Second", 400)]
    public void An_id_in_two_banks_belongs_to_the_first_and_survives_the_unload_of_either(string unloaded, int tone)
    {
        Rig.AddBank("First", group: null, SoundRig.Entity("shared", Tone(400, 0.1f)));
        Rig.AddBank("Second", group: null, SoundRig.Entity("shared", Tone(800, 0.1f)));
        Assert.Equal("400 Hz", new SoundID("shared").GetAudioClip()!.Name);
        Rig.Loader.UnloadAudioAsset(unloaded, force: false);
        Play("shared");
        Assert.Equal([tone], Run(0.1f).Heard(400, 800));
    }

    [Fact]
    public void Invalid_sounds_and_unknown_ids_are_reported_and_the_others_play()
    {
        Rig.AddBank(
            "First", group: null, SoundRig.Entity(""), SoundRig.Entity("bare"), SoundRig.Entity("absent", new NuvoAudioClip()), null!,
            SoundRig.Entity("a", Tone(400, 0.1f)));
        Assert.Same(Empty.AudioPlayer, Play("absent"));
        Assert.Same(Empty.AudioPlayer, Play("unknown"));
        Assert.Equal("", new SoundID("unknown").ToName());
        Play("a");

        Assert.Equal([400], Run(0.1f).Heard(400));
        Assert.Equal(
        [
            "There is a missing or unassigned SoundID.",
            "<color=#FFFFFF><b>bare</b></color> has no audio clips, please assign or delete the entity.",
            "Audio clip has not been assigned! please check <color=#FFFFFF><b>absent</b></color> in Library Manager.",
            "[NuvoAudio] AudioAsset 'First' is loaded but SoundID 'absent' not found in bank!",
            "[NuvoAudio] SoundID 'unknown' not found in registry!",
            "Missing audio entity for SoundID: unknown! ",
        ], TakeLog());
    }

    [Fact]
    public void Loops_end_when_their_clip_is_unloaded()
    {
        NuvoAudioClip clip = Tone(400, 1);
        Add("hum", clip).Loop = true;
        AddSeamless("wind", 0.1f, clip);
        Play("hum");
        Play("wind");
        Run(0.1f);
        EngineObject.DestroyNow(clip.AudioClip);
        Run(0.1f);
        AssertAllReturned();
    }

    private void AddBank(string key, string id) => Rig.AddBank(key, group: null, SoundRig.Entity(id, Tone(400, 0.1f)));

    private void Trace(string id, int added, int removed)
    {
        Rig.Loader.AddSoundTrace(id, added);
        Rig.Loader.RemoveSoundTrace(id, removed);
    }
}
