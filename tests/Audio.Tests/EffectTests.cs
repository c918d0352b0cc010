namespace Audio.Tests;

public sealed class EffectTests : AudioTest
{
    private const int Bed = 3000, Voice = 5000;
    private const string LowPass = "Effect_LowPass";

    public EffectTests()
    {
        Add("bed", Tone(Bed, 5));
        Add("voice", NuvoAudioType.VoiceOver, Tone(Voice, 1));
    }

    [Fact]
    public void An_effect_reaches_later_plays_of_its_type_only_and_comes_off_after_its_end()
    {
        NuvoAudio.SetEffect(Effect.LowPass(300), NuvoAudioType.SFX).ForSeconds(0.4f);
        Run(0.1f);
        Play("bed");
        Play("voice");
        Assert.Equal([Voice], Run(0.2f).Heard(Bed, Voice));
        Assert.Equal(300, Parameter(LowPass + "2"));

        Run(0.2f);
        Near(1, SettledLevel(Bed));
        Assert.DoesNotContain(Manager.GetCurrentAudioPlayers(), player => player.IsUsingTrackEffect);
        Assert.True(Manager.TryGetAudioTypePref(NuvoAudioType.SFX, out IAudioPlaybackPref? pref) && pref.EffectType == EffectType.None);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_effect_without_an_end_stays_until_it_is_reset(bool resetsAll)
    {
        Play("bed");
        NuvoAudio.SetEffect(Effect.LowPass(300, 0.1f));
        Run(0.5f);
        Near(0, SettledLevel(Bed));

        NuvoAudio.SetEffect(resetsAll ? default : Effect.ResetLowPass(0.1f));
        Run(0.2f);
        Near(1, SettledLevel(Bed));
        Assert.Equal(22000, Parameter(LowPass));
        Assert.False(Manager.GetCurrentAudioPlayers()[0].IsUsingTrackEffect);
    }

    [Fact]
    public void A_weaker_request_takes_over_when_the_stronger_has_ended_and_has_its_own_end()
    {
        bool isOver = false;
        NuvoAudio.SetEffect(Effect.LowPass(300, 0.1f)).ForSeconds(0.4f);
        Run(0.2f);
        NuvoAudio.SetEffect(Effect.LowPass(1000)).Until(() => isOver);
        Run(0.1f);
        Assert.Equal(300, Parameter(LowPass));
        Run(0.3f);
        Assert.Equal(1000, Parameter(LowPass));
        isOver = true;
        Run(0.1f);
        Assert.Equal(22000, Parameter(LowPass));
    }

    [Theory]
    [InlineData(0, 1000, 300)]
    [InlineData(0, 300, 1000)]
    [InlineData(0.2f, 22000, 300)]
    [InlineData(0.2f, 300, 1000)]
    public void Of_two_requests_without_an_end_the_later_one_holds(float fade, float first, float second)
    {
        NuvoAudio.SetEffect(Effect.LowPass(5000));
        NuvoAudio.SetEffect(Effect.LowPass(first, fade));
        NuvoAudio.SetEffect(Effect.LowPass(second, fade));
        Run(1);
        Assert.Equal(second, Parameter(LowPass));
        Play("bed");
        Near(0, SettledLevel(Bed));
    }

    [Fact]
    public void A_two_pole_slope_leaves_the_second_filter_open_and_custom_parameters_move_by_name()
    {
        Manager.Setting.AudioFilterSlope = FilterSlope.TwoPole;
        NuvoAudio.SetEffect(Effect.HighPass(2000));
        NuvoAudio.SetEffect(Effect.Custom("Main", -10, 0.2f));
        NuvoAudio.SetEffect(Effect.Custom("Master", -20));
        Run(0.4f);
        Assert.Equal([2000, 10, -10, -20], new[] { "Effect_HighPass", "Effect_HighPass2", "Main", "Master" }.Select(Parameter));
    }

    [Fact]
    public void Misuse_is_logged_and_a_throwing_condition_ends_its_effect()
    {
        NuvoAudio.SetEffect(new Effect(EffectType.None)).ForSeconds(1);
        NuvoAudio.SetEffect(new Effect(EffectType.Volume));
        IAutoResetWaitable waitable = NuvoAudio.SetEffect(Effect.LowPass(5));
        waitable.While(() => throw new InvalidOperationException("broken"));
        waitable.ForSeconds(1);
        Run(0.1f);

        Assert.Equal(22000, Parameter(LowPass));
        Assert.Equal(
        [
            "EffectParameter's EffectType must be set before the Value", "AutoResetWaitable on None is not supported.",
            "Volume is only supported on Dominator", "Can't get exposed parameter of Volume", "The given frequency should be in 10Hz ~ 22000Hz.",
            "The latest waitable isn't the base type:TweakingWaitableBase", "InvalidOperationException: broken",
        ], TakeLog());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.2f)]
    public void Ducking_lowers_the_others_from_full_volume_for_as_long_as_the_dominator_plays(float fade)
    {
        Play("bed");
        Run(0.1f);
        Play("voice").AsDominator().QuietOthers(0.25f, fade);
        Recording heard = Run(1.5f);

        for (float at = 0; at < 1.4f; at += Frame)
            Assert.True(heard.Between(at, at + Frame).Level(Bed) > 0.24f, $"The others drop out at {at} s.");
        Near(0.25f, heard.Between(0.3f, 0.9f).Level(Bed));
        Near(1, heard.Between(0.3f, 0.9f).Level(Voice));
        Near(1, heard.Between(1.3f, 1.5f).Level(Bed));
        Assert.Equal((0, -80), (Parameter("Main"), Parameter("Main_Dominated")));
    }

    [Fact]
    public void A_ducking_that_ended_while_another_held_does_not_play_out_afterwards()
    {
        Play("bed");
        IPlayerEffect holding = Play("voice").AsDominator().QuietOthers(0.8f, 0);
        IPlayerEffect waiting = Play("voice").AsDominator().QuietOthers(0.1f, 0.2f);
        Run(0.1f);
        waiting.Stop();
        Run(0.1f);

        holding.Stop();
        Run(0.1f);

        Near(1, SettledLevel(Bed));
    }

    [Fact]
    public void A_manager_that_shuts_down_after_a_ducking_leaves_only_the_main_group_open()
    {
        Mixer mixer = Manager.AudioMixer!;
        Play("voice").AsDominator().QuietOthers(0.25f, 0).Stop();
        Run(0.1f);

        Manager.ShutDown();

        Assert.Equal([0, -80], new[] { "Main", "Main_Dominated" }.Select(name => mixer.TryGet(name, out float value) ? value : float.NaN));
    }

    [Fact]
    public void The_first_dominator_effect_to_end_does_not_cancel_another()
    {
        Play("bed");
        Play("voice").AsDominator().QuietOthers(0.25f, 0);
        IPlayerEffect muffler = Play("voice").AsDominator().LowPassOthers(300, 0);
        Near(0, SettledLevel(Bed));
        muffler.Stop();
        Run(0.1f);
        Near(0.25f, SettledLevel(Bed));
    }

    [Fact]
    public void A_ducking_that_begins_while_the_last_one_is_released_takes_over_at_once()
    {
        Play("bed");
        IPlayerEffect first = Play("voice").AsDominator().QuietOthers(0.25f, new Fading(0, 2, EffectType.Volume));
        Run(0.1f);
        first.Stop();
        Run(0.2f);
        Play("voice").AsDominator().QuietOthers(0.25f, 0.1f);
        Run(0.1f);
        Near(0.25f, SettledLevel(Bed));
    }

    [Fact]
    public void An_echo_is_heard_without_settings()
    {
        Add("shot", Tone(500, 0.2f));
        Play("shot").AddEchoEffect();
        Run(0.5f);
        Assert.InRange(Run(0.2f).Peak, 0.2f, 1);
    }

    [Fact]
    public void The_echo_of_a_short_sound_dies_away_after_its_play_has_ended()
    {
        Add("shot", Tone(Bed, 0.2f));
        bool hasEnded = false;
        Play("shot").OnEnd(_ => hasEnded = true).AddEchoEffect(static echo => (echo.delay, echo.decayRatio, echo.wetMix) = (300, 0.25f, 1));
        Run(0.24f);
        Assert.True(hasEnded);
        Assert.False(NuvoAudio.HasAnyPlayingInstances("shot"));

        Recording after = Run(1);
        Near(1, after.Between(0.08f, 0.24f).Level(Bed));
        Near(0.25f, after.Between(0.38f, 0.54f).Level(Bed));
        Run(3);
        AssertAllReturned();
    }

    [Fact]
    public void Echoes_give_way_to_new_sounds_when_the_tracks_run_out()
    {
        Add("shot", Tone(Bed, 0.05f));
        for (int i = 0; i < 20; i++)
        {
            Play("shot").AddReverbEffect(static reverb => reverb.reverbPreset = ReverbPreset.Cave);
            Run(0.1f);
        }

        Assert.Equal(8, Manager.LentTrackCount);
    }
}
