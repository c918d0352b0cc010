using Engine.Assets;
using Engine.Ui;

namespace Audio.Tests;

public sealed class ComponentTests() : AudioTest(registry: """{ "Mappings": [ { "AssetKey": "Slow", "SoundIDs": ["slow"] } ] }""")
{
    [Fact]
    public void A_sound_source_plays_after_its_delay_stops_when_disabled_and_can_be_limited_to_one_play()
    {
        Add("hum", Tone(400, 2));
        var source = Make<SoundSource>("""{ "_sound": "hum", "_delay": 0.1, "_stopOnDisable": true, "_overrideFadeOut": 0.2, "_onlyPlayOnce": true }""");
        Near(0.1f, Run(0.2f).FirstSound, 0.001f);
        source.Enabled = false;
        Near(0.2f, Run(0.4f).LastSound, 0.03f);
        source.Enabled = true;
        AssertAllReturned();
    }

    [Fact]
    public void A_sound_source_replaces_its_own_play_and_ignores_a_volume_before_the_start()
    {
        Add("hum", Tone(400, 2));
        var source = Make<SoundSource>("""{ "_sound": "hum", "_positionMode": "FollowSceneObject" }""");
        source.Play();
        source.SetVolume(0);
        Near(1, SettledLevel(400));
        source.Transform.Position = new(5, 0, 0);
        Near(0, SettledLevel(400));
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Of_the_plays_that_wait_for_their_bank_only_the_wanted_one_starts(bool isDisabled, float level)
    {
        Rig.Loader.GetOrCreateAssetTrace("Slow").assetRequestStatus = EAssetRequestStatus.RequestBegined;
        var source = Make<SoundSource>("""{ "_sound": "slow", "_stopOnDisable": true }""");
        source.Play();
        source.Enabled = !isDisabled;
        Rig.AddBank("Slow", group: null, SoundRig.Entity("slow", Tone(400, 1)));
        Near(level, SettledLevel(400));
    }

    [Fact]
    public void A_sound_source_without_a_manager_logs_the_failure()
    {
        EngineObject.DestroyNow(Manager.SceneObject);
        Assert.Null(Make<SoundSource>("""{ "_sound": "hum" }""").CurrentPlayer);
        Assert.StartsWith("NuvoAudioException: Nuvo Audio is not initialized!", Assert.Single(TakeLog()));
    }

    [Theory]
    [InlineData("SFX")]
    [InlineData("All")]
    public void A_volume_slider_sets_its_type_and_is_reset_when_disabled(string type)
    {
        Add("hum", Tone(400, 2));
        Play("hum");
        var volume = Make<SoundVolume>($$"""
            { "_applyOnEnable": true, "_onlyApplyOnce": true, "_resetOnDisable": true,
              "_settings": [ { "_audioType": "UI" }, { "_audioType": "{{type}}", "_volume": 0.5, "_slider": "#slider" } ] }
            """);
        Slider slider = volume.SceneObject.Get<Slider>()!;
        Near(0.5f, SettledLevel(400));
        Near(83.3f, slider.Value, 0.001f);

        slider.Value = 75;
        Near(0.355f, SettledLevel(400), 0.005f);
        volume.Enabled = false;
        Near(83.3f, slider.Value, 0.001f);
        slider.Value = 10;
        volume.Enabled = true;
        Near(1, SettledLevel(400));
    }

    [Theory]
    [InlineData("Peak")]
    [InlineData("RMS")]
    [InlineData("Average")]
    public void The_band_of_a_tone_rises_at_the_attack_rate_and_narrow_bands_stay_low(string metering)
    {
        Add("hum", Tone(3000, 2));
        var analyzer = Make<SpectrumAnalyzer>($$"""
            { "_metering": "{{metering}}", "_windowType": "Blackman",
              "_bands": [ { "Frequency": 30 }, { "Frequency": 35 }, { "Frequency": 2900 }, { "Frequency": 3100 }, { "Frequency": 99000 } ] }
            """);
        List<float> levels = [];
        analyzer.OnUpdate += bands => levels.Add(bands[3].DecibelVolume);
        analyzer.SetSource(Play("hum"));
        Run(1);
        Near(4, levels[3] - levels[2], 0.001f);
        Assert.InRange(analyzer.Bands[3].DecibelVolume, -20, -5);
        Assert.All(analyzer.Bands.Where((_, i) => i != 3), band => Assert.True(band.DecibelVolume < -30));

        Play("hum");
        NuvoAudio.SetPitch(0.5f);
        Run(0.3f);
        Near(-0.267f, levels[^1] - levels[^2], 0.001f);
    }

    private static T Make<T>(string fields) where T : Component
    {
        var template = StoredText.Read<SceneObject>($$"""
            { "components": [ { "type": "Slider", "id": "slider", "fields": { "Max": 100 } }, { "type": "{{typeof(T)}}", "fields": {{fields}} } ] }
            """);
        return EngineObject.Clone(template!).Get<T>()!;
    }
}
