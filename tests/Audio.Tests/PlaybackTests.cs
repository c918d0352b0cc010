namespace Audio.Tests;

public sealed class PlaybackTests : AudioTest
{
    [Fact]
    public void A_play_paused_during_its_delay_waits_out_the_rest_and_then_plays_once()
    {
        Add("late", Tone(400, 0.2f));
        IAudioPlayer play = Play("late").SetDelay(0.4f);
        Run(0.1f);
        play.Pause();
        Run(1);

        play.UnPause();
        Recording heard = Run(1);

        Near(0.3f, heard.FirstSound, 0.03f);
        Near(0.2f, heard.LastSound - heard.FirstSound, 0.005f);
        AssertAllReturned();
    }

    [Fact]
    public void A_play_sounds_in_its_own_frame_for_the_length_of_its_clip_and_returns_to_the_pool()
    {
        Add("beep", Tone(400, 0.2f));
        List<string> calls = [];
        IAudioPlayer play = Play("beep").OnStart(_ => calls.Add("start")).OnEnd(id => calls.Add("end " + id));
        Assert.True(play is { IsActive: true, IsPlaying: false });

        Recording heard = Run(0.3f);

        Near(0, heard.FirstSound, 0.001f);
        Near(0.2f, heard.LastSound, 0.001f);
        Near(1, heard.Between(0, 0.2f).Level(400));
        Assert.Equal(["start", "end beep"], calls);
        Assert.False(play.IsActive);
        AssertAllReturned();
    }

    [Fact]
    public void Clip_entity_handle_type_and_master_volumes_multiply()
    {
        AudioEntity entity = Add("beep", Tone(400, 1));
        entity.Clips![0].Volume = 0.8f;
        entity.MasterVolume = 0.5f;
        NuvoAudio.SetVolume(NuvoAudioType.SFX, 0.5f);
        NuvoAudio.SetVolume(NuvoAudioType.Music, 0);
        NuvoAudio.SetVolume(0.5f);
        Play("beep").SetVolume(3);

        Near(0.3f, SettledLevel(400), 0.005f);
        NuvoAudio.SetVolume("beep", 1);
        Near(0.1f, SettledLevel(400), 0.005f);
        NuvoAudio.SetVolume((NuvoAudioType)(-1), 1);
        Near(0.2f, SettledLevel(400), 0.005f);
    }

    [Fact]
    public void Trimming_skips_the_start_and_the_end_of_a_clip()
    {
        NuvoAudioClip clip = Tone(400, 1);
        clip.StartPosition = 0.5f;
        clip.EndPosition = 0.3f;
        Add("beep", clip);
        Play("beep");
        Near(0.2f, Run(0.4f).LastSound, 0.01f);
    }

    [Fact]
    public void A_clip_fades_in_and_out_along_the_default_eases()
    {
        Add("pad", Tone(400, 2, fadeIn: 0.8f, fadeOut: 0.8f));
        Play("pad");
        Recording heard = Run(2.1f);
        Near(0.125f, heard.Between(0.39f, 0.43f).Level(400));
        Near(1, heard.Between(0.9f, 1.1f).Level(400));
        Near(0.293f, heard.Between(1.59f, 1.63f).Level(400), 0.04f);
        AssertAllReturned();
    }

    [Theory]
    [InlineData(0.5f)]
    [InlineData(2)]
    public void A_fade_in_takes_its_time_at_any_pitch_and_is_not_repeated_by_a_new_position(float pitch)
    {
        AudioEntity pad = Add("pad", Tone(400, 4, fadeIn: 0.8f));
        (pad.Pitch, pad.Loop) = (pitch, true);
        IAudioPlayer play = Play("pad");
        Run(0.1f);
        play.AudioSource!.time = 1;
        Near(0.125f, Run(1).Between(0.39f, 0.43f).Level(400 * pitch));
        play.AudioSource!.time = 1;
        Near(1, SettledLevel(400 * pitch));
        // Nor in the second pass.
        play.AudioSource!.time = 3.9f;
        Run(2);
        play.AudioSource!.time = 1;
        Near(1, SettledLevel(400 * pitch));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.2f)]
    public void Each_pass_of_a_loop_fades_in_again(float fadeOut)
    {
        Add("pad", Tone(400, 1, fadeIn: 0.8f, fadeOut)).Loop = true;
        NuvoAudio.Play("pad", 0f);
        Recording heard = Run(1.5f);
        Near(1, heard.Between(0.39f, 0.43f).Level(400));
        Near(0.125f, heard.Between(1.39f, 1.43f).Level(400));
    }

    [Fact]
    public void A_fade_in_of_zero_overrides_the_clips_own()
    {
        Add("pad", Tone(400, 1, fadeIn: 0.8f));
        NuvoAudio.Play("pad", 0f);
        Near(1, Run(0.04f).Level(400));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.005f)]
    public void A_sound_shorter_than_a_frame_still_ends(float fadeOut)
    {
        Add("click", Tone(1000, 0.01f, fadeOut: fadeOut));
        Play("click");
        Assert.True(Run(0.2f, frame: 0.1f).Peak > 0.4f);
        AssertAllReturned();
    }

    [Fact]
    public void A_stop_in_the_clips_own_fade_out_lets_that_fade_finish()
    {
        Add("pad", Tone(400, 1, fadeOut: 0.6f));
        IAudioPlayer play = Play("pad");
        Run(0.6f);
        play.Stop(5f);
        Recording rest = Run(0.5f);
        Assert.True(rest.Between(0.3f, 0.36f).Level(400) < 0.1f);
        AssertAllReturned();
    }

    [Fact]
    public void Pause_is_silent_and_resumes_the_same_clip_at_the_same_position()
    {
        Add("steps", MulticlipsPlayMode.Sequence, Tone(400, 0.5f), Tone(800, 0.5f));
        IAudioPlayer play = Play("steps");
        Run(0.2f);
        NuvoAudio.Pause(NuvoAudioType.SFX);
        Assert.Equal(0, Run(1).Between(0.01f, 1).Peak);
        Assert.True(play is { IsActive: true, IsPlaying: false });

        NuvoAudio.UnPause("steps", 0.1f);
        Recording resumed = Run(0.4f);
        Assert.Equal([400], resumed.Heard(400, 800));
        Assert.True(resumed.Between(0, 0.04f).Level(400) < 0.1f);
        Near(0.3f, resumed.LastSound, 0.01f);
        AssertAllReturned();
    }

    [Fact]
    public void UnPause_leaves_a_queued_or_playing_sound_alone()
    {
        Add("steps", MulticlipsPlayMode.Sequence, Tone(400, 0.3f), Tone(800, 0.3f));
        Play("steps").UnPause();
        Run(0.2f);
        NuvoAudio.UnPause(NuvoAudioType.All);
        Run(0.2f);
        Assert.Equal([400], Everything.Heard(400, 800));
        Near(0.3f, Everything.LastSound, 0.001f);
        AssertAllReturned();
    }

    [Theory]
    [InlineData(0.1f, 0.2f)]
    [InlineData(0.7f, 1)]
    public void A_loop_resumes_within_the_fade_to_its_pause_and_after_a_pause_in_its_fade_out(float playTime, float pauseTime)
    {
        Add("wind", Tone(400, 1, fadeOut: 0.5f)).Loop = true;
        IAudioPlayer play = Play("wind");
        Run(playTime);
        play.Pause(0.5f);
        Run(pauseTime);
        play.UnPause(0);
        Assert.Equal([400], Run(3).Between(2, 3).Heard(400));
    }

    [Fact]
    public void A_stop_ends_a_sound_that_is_still_fading_to_its_pause()
    {
        Add("wind", Tone(400, 3));
        IAudioPlayer play = Play("wind");
        Run(0.1f);
        play.Pause(0.2f);
        play.Stop(1f);
        Run(0.3f);
        AssertAllReturned();
    }

    [Fact]
    public void A_loop_can_be_paused_as_a_new_pass_begins()
    {
        Add("hum", Tone(400, 0.09f)).Loop = true;
        IAudioPlayer play = Play("hum");
        Run(0.1f);
        play.Pause();
        Assert.Equal(0, Run(0.2f).Between(0.01f, 0.2f).Peak);
        play.UnPause();
        Assert.Equal([400], Run(0.2f).Heard(400));
    }

    [Fact]
    public void Pausing_a_sound_that_is_fading_to_a_stop_ends_it()
    {
        Add("pad", Tone(400, 2));
        IAudioPlayer play = Play("pad");
        Run(0.1f);
        play.Stop(1f);
        play.Pause(0);
        AssertAllReturned();
    }

    [Fact]
    public void Every_stop_callback_runs_once_and_only_an_immediate_stop_cuts_in()
    {
        Add("pad", Tone(400, 2));
        IAudioPlayer play = Play("pad");
        Run(0.1f);
        List<int> finished = [];
        play.Stop(1, () => finished.Add(1));
        play.Stop(0.02f, () => finished.Add(2));
        Run(0.2f);
        Assert.True(play.IsPlaying);
        Assert.Empty(finished);

        play.Stop(0, () => finished.Add(3));
        Run(1);
        Assert.Equal([1, 2, 3], finished);
    }

    [Fact]
    public void A_loop_keeps_its_clip_and_ends_at_its_scheduled_end()
    {
        Add("hum", MulticlipsPlayMode.Sequence, Tone(400, 0.1f), Tone(800, 0.1f)).Loop = true;
        Play("hum").SetScheduledEndTime(AudioOutput.Clock + 0.45);
        Recording heard = Run(0.6f);
        Assert.Equal([400], heard.Heard(400, 800));
        Near(0.45f, heard.LastSound, 0.001f);
        AssertAllReturned();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_delayed_click_is_heard_whole_and_on_the_sample(bool byClip)
    {
        NuvoAudioClip clip = Tone(1000, 0.005f);
        clip.Delay = byClip ? 0.111f : 0;
        Add("click", clip);
        IAudioPlayer play = Play("click").OnStart(_ => Assert.Fail("A scheduled start invokes no start callback."));
        if (!byClip)
            play.SetDelay(0.111f);

        Recording heard = Run(0.2f);

        Near(0.111f, heard.FirstSound, 0.0001f);
        Near(0.116f, heard.LastSound, 0.0001f);
        Near(SoundRig.Amplitude, heard.Peak);
        AssertAllReturned();
    }

    [Fact]
    public void A_pending_start_can_be_moved()
    {
        Add("beep", Tone(400, 0.1f));
        IAudioPlayer play = Play("beep").SetDelay(0.1f);
        Run(0.04f);
        play.SetDelay(0.25f);
        Near(0.25f, Run(0.4f).FirstSound, 0.001f);
    }

    [Theory]
    [InlineData(MixerUpdateMode.Normal, true)]
    [InlineData(MixerUpdateMode.UnscaledTime, false)]
    public void At_time_scale_zero_a_fade_only_runs_on_unscaled_time(MixerUpdateMode mode, bool isStillPlaying)
    {
        Add("pad", Tone(400, 1));
        Manager.Setting.UpdateMode = mode;
        IAudioPlayer play = Play("pad");
        Run(0.1f);
        Time.Scale = 0;
        play.Stop(0.1f);
        Run(0.3f);
        Assert.Equal(isStillPlaying, play.IsPlaying);
    }

    [Fact]
    public void Pitch_comes_from_the_handle_then_the_type_then_the_entity()
    {
        Add("beep", Tone(400, 2)).Pitch = 0.5f;
        int[] pitches = [200, 400, 600, 800, 1200];
        Assert.Equal([200], HeardAlone(Play("beep")));
        NuvoAudio.SetPitch(1.5f, NuvoAudioType.SFX);
        Assert.Equal([600], HeardAlone(Play("beep")));
        Assert.Equal([1200], HeardAlone(Play("beep").SetPitch(5)));

        IAudioPlayer gliding = Play("beep");
        Run(Frame);
        gliding.SetPitch(2, 0.1f);
        Run(0.1f);
        Assert.Equal([800], HeardAlone(gliding));

        int[] HeardAlone(IAudioPlayer play)
        {
            int[] heard = Run(0.1f).Heard(pitches);
            play.Stop();
            Run(Frame);
            return heard;
        }
    }

    [Fact]
    public void The_master_fade_is_linear_in_decibels_and_a_later_change_replaces_it()
    {
        Manager.Setting.DefaultFadeOutEase = Ease.Linear;
        NuvoAudio.SetVolume(0.01f, 1);
        Assert.Equal(0, Parameter("Master"));
        Run(0.5f);
        Near(-20, Parameter("Master"));
        NuvoAudio.SetVolume(1f);
        Run(0.1f);
        Assert.Equal(0, Parameter("Master"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_placed_sound_follows_its_target_and_stays_where_the_target_was_destroyed_or_returned_to_its_pool(bool isPooled)
    {
        var near = DataObject.Create<SpatialSetting>();
        near.MinDistance = 1;
        AddSeamless("bee", 0.04f, Tone(400, 0.4f)).SpatialSetting = near;
        var bee = new SceneObject("bee");
        bee.Transform.Position = new(-2, 0, 0);
        NuvoAudio.Play("bee", bee.Transform);
        Near(0.5f, Run(0.1f).Level(400));
        Assert.Equal(0, Right().Peak);

        bee.Transform.Position = new(4, 0, 0);
        Run(Frame);
        if (isPooled)
            bee.Recycle();
        else
            EngineObject.Destroy(bee);
        bee.Transform.Position = default;
        Assert.Equal(0, Run(1).Peak);
        Near(0.25f * SoundRig.Amplitude, Right().Between(0, 0.1f).Peak);
        Assert.True(Right().QuietestPeak() > 0.05f);
    }

    [Fact]
    public void A_sound_without_a_valid_type_is_reported_and_stays_until_it_is_stopped()
    {
        Add("odd", NuvoAudioType.SFX | NuvoAudioType.UI, Tone(400, 0.1f));
        IAudioPlayer play = Play("odd");
        Assert.Equal(0, Run(0.2f).Peak);
        Assert.Equal(["The ID:odd has invalid AudioType"], TakeLog());
        play.Stop();
        AssertAllReturned();
    }

    [Theory]
    [InlineData(float.NaN)]
    [InlineData(float.PositiveInfinity)]
    public void Values_that_are_not_finite_are_logged_once_and_the_sound_plays_on(float bad)
    {
        Add("pad", Tone(400, 3));
        Add("quiet", Tone(800, 3)).MasterVolume = 0;
        IAudioPlayer play = Play("pad");
        Action[] calls =
        [
            () => play.SetVolume(bad), () => play.SetVolume(1, bad), () => play.SetPitch(bad), () => play.SetDelay(bad),
            () => play.SetScheduledEndTime(bad), () => play.AudioSource!.panStereo = bad,
            () => play.AddEchoEffect(echo => (echo.wetMix, echo.dryMix) = (0, bad)),
            () => NuvoAudio.SetVolume(bad), () => NuvoAudio.SetVolume(NuvoAudioType.SFX, bad), () => NuvoAudio.SetPitch(bad),
            () => NuvoAudio.Play("quiet", bad), () => NuvoAudio.Play("quiet", new Vector3(bad, 0, 0)), () => Play("quiet").Stop(bad),
            () => NuvoAudio.SetEffect(Effect.ResetLowPass(bad)), () => NuvoAudio.SetEffect(Effect.Custom("Main", bad)),
            () => Play("quiet").AsDominator().QuietOthers(bad),
        ];
        foreach (Action call in calls)
        {
            call();
            Near(1, SettledLevel(400));
            Assert.Single(TakeLog());
        }
    }
}
