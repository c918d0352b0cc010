namespace Audio.Tests;

/// <summary>What a pooled player or track leaves behind for its next owner.</summary>
public sealed class ReuseTests() : AudioTest(tracks: 3)
{
    // The largest step of a 200 Hz tone is 0.013. A 5 ms ramp adds 0.002, and two tones may overlap.
    private const float ClickThreshold = 0.03f;

    [Fact]
    public void Stop_pause_reuse_hand_over_and_effects_make_no_click()
    {
        Add("a", Tone(203, 5));
        Add("chain", MulticlipsPlayMode.Chained, Tone(200, 0.3f), Tone(200, 0.3f), Tone(200, 0.3f));
        IAudioPlayer play = Play("a");
        Action[] changes =
        [
            () => play.Pause(), () => play.UnPause(), () => play.SetVolume(0.1f), () => play.SetVolume(1),
            () => NuvoAudio.SetEffect(Effect.LowPass(300)), () => NuvoAudio.SetEffect(Effect.ResetLowPass()),
            () => NuvoAudio.SetEffect(Effect.HighPass(2000)).ForSeconds(0.05f),
            () => play.AddEchoEffect(echo => echo.dryMix = 0.2f), () => play.RemoveEchoEffect(),
            () => play.Stop(0, () => play = Play("a")), () => play.Stop(0, () => play = Play("chain")), () => Run(1), () => play.Stop(), () => Run(1),
        ];
        for (int i = 0; i < changes.Length; i++)
        {
            Run(0.1f);
            changes[i]();
            Run(0.1f);
            Assert.True(Everything.LargestStep < ClickThreshold, $"Change {i} made a step of {Everything.LargestStep}.");
        }

        AssertAllReturned();
    }

    [Fact]
    public void A_faded_out_sound_does_not_come_back_when_its_player_and_track_are_reused_in_that_frame()
    {
        Add("old", Tone(203, 2));
        Add("silence", Tone(0, 1));
        IAudioPlayer play = Play("old");
        Run(0.1f);
        play.Stop(0.5f, () => Play("silence"));
        Run(0.46f);
        Assert.True(Run(0.2f).Peak < 0.01f);
        Assert.True(NuvoAudio.HasAnyPlayingInstances("silence"));
    }

    [Fact]
    public void With_the_master_at_zero_nothing_is_heard_while_players_are_reused()
    {
        Add("a", Tone(400, 0.05f));
        Add("music", NuvoAudioType.Music, Tone(800, 1));
        NuvoAudio.SetVolume(0f);
        for (int i = 0; i < 40; i++)
        {
            NuvoAudio.Stop("a");
            Play("a").SetDelay(i % 2 * 0.013f);
            if (i % 8 == 0)
                Play("music").AsBGM().SetTransition(Transition.Default, 0.06f).SetDelay(0.01f);
            Run(Frame * (1 + i % 3));
        }

        Assert.Equal(0, Everything.Peak);
    }

    [Fact]
    public void A_player_stopped_before_its_start_is_started_once_by_its_next_owner()
    {
        Add("steps", MulticlipsPlayMode.Sequence, Tone(400, 0.1f), Tone(800, 0.1f));
        Play("steps").Stop();
        Play("steps");
        Assert.Equal([400], Run(0.2f).Heard(400, 800));
        AssertAllReturned();
    }

    [Fact]
    public void Without_a_free_track_the_source_carries_the_volume_and_is_restored_afterwards()
    {
        Add("bed", Tone(400, 1));
        Add("extra", Tone(800, 1));
        for (int i = 0; i < 3; i++)
            Play("bed").SetVolume(0);
        IAudioPlayer extra = Play("extra").SetVolume(0.25f);
        Near(0.25f, SettledLevel(800));
        Assert.StartsWith("You have reached the limit of NuvoAudio tracks count", Assert.Single(TakeLog()));

        NuvoAudio.Stop("bed");
        extra.Stop();
        Play("extra");
        Near(1, SettledLevel(800));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.25f)]
    public void A_sound_without_a_free_track_follows_the_master_volume(float volume)
    {
        Add("silence", Tone(0, 9));
        Add("extra", Tone(400, 9));
        NuvoAudio.SetVolume(volume);
        for (int i = 0; i < 3; i++)
            Play("silence");
        Play("extra");
        Near(volume, SettledLevel(400));
        Assert.StartsWith("You have reached the limit of NuvoAudio tracks count", Assert.Single(TakeLog()));
    }

    [Fact]
    public void Every_failing_sample_callback_is_logged_once()
    {
        Add("a", Tone(400, 0.3f));
        PlayFailing("first");
        PlayFailing("second");
        Run(0.5f);
        PlayFailing("on a reused player");
        Run(0.5f);
        Assert.Equal(["InvalidOperationException: first", "InvalidOperationException: second", "InvalidOperationException: on a reused player"], TakeLog());

        static void PlayFailing(string message) => Play("a").OnAudioFilterRead((_, _) => throw new InvalidOperationException(message));
    }

    [Fact]
    public void Nothing_set_on_a_play_reaches_the_players_next_owner()
    {
        Add("a", Tone(400, 1));
        IAudioPlayer first = Play("a").SetVolume(0.3f, 5).SetPitch(2, 5).AddLowPassEffect(filter => filter.cutoffFrequency = 50);
        first.OnAudioFilterRead((samples, _) => Array.Clear(samples));
        first.OnEnd(_ => first.SetVolume(0.1f).SetPitch(3).AddHighPassEffect(filter => filter.cutoffFrequency = 9000).AsDominator());
        Assert.Equal(0, Run(0.1f).Peak);
        IAudioSourceProxy source = first.AudioSource!;
        source.outputAudioMixerGroup = null;
        source.minDistance = 5;
        source.mute = true;
        first.Stop();
        AssertAllReturned();

        IAudioPlayer second = NuvoAudio.Play("a", new Vector3(0, 0, 50)).Result;
        source.volume = 0;
        Near(1, SettledLevel(400));
        Assert.Equal(80, second.AudioSource!.minDistance);
        Assert.Equal(AudioTrackType.Generic, Assert.Single(Manager.GetCurrentAudioPlayers()).TrackType);
    }

    [Fact]
    public void The_handle_of_an_ended_play_warns_and_does_not_reach_the_next_play()
    {
        Add("a", Tone(400, 1));
        IAudioPlayer ended = Play("a");
        ended.Stop();
        Play("a");
        Assert.False(ended.IsActive || ended.IsPlaying);
        Assert.Same(Empty.AudioPlayer, ended.SetVolume(0).SetPitch(2));
        Assert.Equal(["Invalid operation. The audio player you're accessing has finished playing and has been recycled."], TakeLog());

        Manager.Setting.LogAccessRecycledPlayerWarning = false;
        ended.Stop(() => Assert.Fail("No callback for an ended play."));
        Assert.Null(ended.AudioSource);
        Assert.Same(Empty.MusicPlayer, ended.AsBGM());
        Near(1, SettledLevel(400));
    }

    [Fact]
    public void Callbacks_may_stop_their_own_play_or_throw()
    {
        Add("a", Tone(400, 0.1f));
        int ends = 0;
        Play("a").OnStart(player => player.Stop(0f)).OnUpdate(_ => Assert.Fail("Already ended.")).OnEnd(_ => ends++);
        IAudioPlayer second = Play("a").OnStart(_ => throw new InvalidOperationException("start"));
        second.OnEnd(_ => second.Stop(0f)).OnEnd(_ => throw new InvalidOperationException("end")).OnEnd(_ => ends++);

        Near(1, Run(0.2f).Between(0, 0.1f).Level(400));

        Assert.Equal(2, ends);
        Assert.Equal(["InvalidOperationException: start", "InvalidOperationException: end"], TakeLog());
        AssertAllReturned();
    }

    [Fact]
    public void Stopping_a_type_spares_the_plays_that_its_callbacks_start()
    {
        Add("a", Tone(400, 1));
        IAudioPlayer? replacement = null;
        IAudioPlayer first = Play("a");
        Play("a");
        Play("a").OnEnd(_ =>
        {
            first.Stop();
            replacement = Play("a");
        });
        NuvoAudio.Stop(NuvoAudioType.SFX);
        Assert.Same(replacement, Assert.Single(Manager.GetCurrentAudioPlayers()).GetInstanceWrapper());
    }

    [Fact]
    public void The_pool_keeps_five_idle_players()
    {
        Add("a", Tone(400, 1));
        for (int i = 0; i < 8; i++)
            Play("a");
        NuvoAudio.Stop("a");
        Run(Frame);
        Assert.Equal(5, Manager.Transform.ChildCount);
    }

    [Theory]
    [InlineData(typeof(EchoFilter))]
    [InlineData(typeof(ReverbFilter))]
    [InlineData(typeof(ChorusFilter))]
    public void A_repeated_play_with_an_effect_takes_little_memory(Type effect)
    {
        const int plays = 20, limit = 10_000;
        Add("a", Tone(400, 0.01f));
        long bytes = Allocations.Of(PlayWithEffect, plays, warmUp: 10);
        Assert.InRange(bytes / plays, 0, limit);

        void PlayWithEffect()
        {
            IAudioPlayer play = Play("a");
            if (effect == typeof(EchoFilter))
                play.AddEchoEffect(echo => echo.delay = 50);
            else if (effect == typeof(ReverbFilter))
                play.AddReverbEffect();
            else
                play.AddChorusEffect();
            Rig.Host.Step(Frame, frames: 10);
        }
    }

    [Fact]
    public void A_frame_with_fading_players_and_effects_allocates_nothing()
    {
        Add("a", Tone(400, 20, fadeIn: 15));
        for (int i = 0; i < 3; i++)
            Play("a").SetVolume(0.5f, 15).SetPitch(0.5f, 15).OnUpdate(static _ => { }).AsBGM().SetTransition(Transition.CrossFade, 15);
        NuvoAudio.SetEffect(Effect.LowPass(300, 15));
        NuvoAudio.SetVolume(0.5f, 15);
        Assert.Equal(0, Allocations.Of(() => Rig.Host.Step(), times: 100));
    }
}
