namespace Audio.Tests;

public sealed class HandoverTests : AudioTest
{
    private const int Intro = 400, Body = 800, Ending = 1200;

    [Theory]
    [InlineData(0.01f)]
    [InlineData(0.05f)]
    public void A_seamless_loop_has_no_gap_and_picks_a_new_clip_each_pass(float frame)
    {
        AddSeamless("wind", 0.2f, Tone(400, 0.8f), Tone(800, 0.8f));
        Play("wind");
        Recording heard = Run(3, frame);
        Assert.True(heard.QuietestPeak() > 0.6f * SoundRig.Amplitude, $"The level dips to {heard.QuietestPeak()}.");
        Assert.Equal([400], heard.Between(0.3f, 0.5f).Heard(400, 800));
        Assert.Equal([800], heard.Between(0.95f, 1.15f).Heard(400, 800));
    }

    [Fact]
    public void The_handle_keeps_its_settings_filters_and_subscribers_across_hand_overs()
    {
        AddSeamless("wind", 0.1f, Tone(400, 0.6f));
        DefaultPlaybackGroup group = Group(limit: 1);
        int starts = 0, updates = 0, ends = 0;
        IAudioEchoFilterProxy? echo = null;
        IAudioPlayer play = NuvoAudio.Play("wind", group).Result.SetVolume(0.5f).SetPitch(0.5f)
            .AddEchoEffect(proxy => (echo, proxy.delay, proxy.wetMix) = (proxy, 0, 0));
        play.OnStart(_ => starts++).OnUpdate(_ => updates++).OnEnd(_ => ends++).AsBGM().AsDominator();
        echo!.dryMix = 0.5f;

        Run(2.5f);

        Near(0.25f, SettledLevel(200));
        Assert.Single(((AudioPlayer)(AudioPlayerInstanceWrapper)play)!.SceneObject.GetAll<EchoFilter>());
        echo.dryMix = 1;
        Near(0.5f, SettledLevel(200));
        Assert.Equal((1, 0, 1), (starts, ends, group.CurrentPlayingCount));
        Assert.InRange(updates, 135, 138);
        play.Stop(0f);
        Assert.Equal((1, 0), (ends, group.CurrentPlayingCount));
        AssertAllReturned();
    }

    [Fact]
    public void A_silent_loop_that_is_shorter_than_its_transition_does_not_recurse()
    {
        AddSeamless("wind", 1, Tone(400, 0.01f)).MasterVolume = 0;
        IAudioPlayer play = Play("wind");
        Run(0.2f);
        play.Stop(0f);
        AssertAllReturned();
    }

    [Theory]
    [InlineData(NuvoAudioType.SFX, LoopType.SeamlessLoop)]
    [InlineData(NuvoAudioType.Music, LoopType.SeamlessLoop)]
    [InlineData(NuvoAudioType.SFX, LoopType.Loop)]
    public void A_chained_sound_plays_its_intro_loops_its_body_and_plays_its_ending_on_stop(NuvoAudioType type, LoopType loop)
    {
        AddChain(3).AudioType = type;
        Manager.Setting.DefaultChainedPlayModeLoop = loop;
        int changes = 0;
        NuvoAudio.OnBGMChanged += _ => changes++;
        IAudioPlayer play = Play("engine");

        Recording running = Run(1.5f);
        Assert.Equal([Intro], Stages(running.Between(0, 0.28f)));
        Assert.Equal([Body], Stages(running.Between(0.45f, 1.5f)));
        Assert.True(loop == LoopType.Loop || running.QuietestPeak() > 0.3f);
        Assert.Equal(type == NuvoAudioType.Music ? 1 : 0, changes);

        NuvoAudio.Stop("engine");
        Assert.Equal([Ending], Stages(Run(0.3f).Between(0.14f, 0.3f)));
        Assert.True(play.IsActive);
        Run(0.2f);
        AssertAllReturned();
    }

    [Fact]
    public void The_ending_of_a_sound_whose_target_was_just_destroyed_plays_where_the_target_was()
    {
        AddChain(3);
        var vehicle = new SceneObject("vehicle");
        vehicle.Transform.Position = new Vector3(0, 0, 160);
        IAudioPlayer play = NuvoAudio.Play("engine", vehicle.Transform).Result;
        float level = SettledLevel(Intro);

        EngineObject.Destroy(vehicle);
        play.Stop(0f);

        Near(level, Run(0.25f).Between(0.15f, 0.25f).Level(Ending));
    }

    [Fact]
    public void Pausing_a_chained_sound_does_not_play_its_ending()
    {
        AddChain(3);
        IAudioPlayer play = Play("engine");
        Run(0.5f);
        play.Pause();
        Assert.DoesNotContain(Ending, Stages(Run(0.3f)));
        play.UnPause();
        Assert.Equal([Body], Stages(Run(1)));
    }

    [Theory]
    [InlineData(1, 0.1f)]
    [InlineData(2, 0.1f)]
    [InlineData(2, 0.5f)]
    public void A_chained_sound_without_a_third_clip_just_stops(int clips, float stopAt)
    {
        AddChain(clips);
        IAudioPlayer play = Play("engine");
        Run(stopAt);
        play.Stop(0f);
        Assert.Equal(0, Run(0.2f).Between(0.01f, 0.2f).Peak);
        AssertAllReturned();
    }

    [Fact]
    public void A_chained_sound_stopped_before_its_delay_is_over_stays_silent()
    {
        AddChain(3);
        IAudioPlayer play = Play("engine").SetDelay(0.2f);
        Run(0.1f);
        play.Stop(1f);
        AssertAllReturned();
        Assert.Equal(0, Run(0.4f).Peak);
    }

    private static int[] Stages(Recording recording) => recording.Heard(Intro, Body, Ending);

    private AudioEntity AddChain(int clips) =>
        Add("engine", MulticlipsPlayMode.Chained, new[] { Tone(Intro, 0.4f), Tone(Body, 0.4f), Tone(Ending, 0.4f) }[..clips]);
}
