namespace Audio.Tests;

public sealed class MusicTests : AudioTest
{
    private const int A = 400, B = 800, C = 1200;

    private readonly List<string> changes = [];

    public MusicTests()
    {
        Add("a", NuvoAudioType.Music, Tone(A, 4));
        Add("b", NuvoAudioType.Music, Tone(B, 4));
        Add("c", NuvoAudioType.Music, Tone(C, 4));
        Manager.Setting.DefaultFadeInEase = Ease.Linear;
        Manager.Setting.DefaultFadeOutEase = Ease.Linear;
        NuvoAudio.OnBGMChanged += music => changes.Add(music?.ID.ID ?? "none");
    }

    // The levels of the old music and of the new one halfway through the fade, and of the new one a whole fade later.
    [Theory]
    [InlineData(Transition.Default, 0.5f, 0, 0.5f)]
    [InlineData(Transition.Immediate, 0, 1, 1)]
    [InlineData(Transition.OnlyFadeIn, 0, 0.5f, 1)]
    [InlineData(Transition.OnlyFadeOut, 0.5f, 0, 1)]
    [InlineData(Transition.CrossFade, 0.5f, 0.5f, 1)]
    public void Each_transition_fades_and_waits_as_its_name_says(Transition transition, float oldLevel, float newLevel, float laterLevel)
    {
        Start("a");
        Play("b").AsBGM().SetTransition(transition, 0.6f);
        Recording heard = Run(1);
        Near(oldLevel, heard.Between(0.29f, 0.33f).Level(A), 0.05f);
        Near(newLevel, heard.Between(0.29f, 0.33f).Level(B), 0.05f);
        Near(laterLevel, heard.Between(0.91f, 0.95f).Level(B), 0.06f);
        Assert.Equal("b", changes[^1]);
        Assert.Single(Manager.GetCurrentAudioPlayers());
    }

    [Fact]
    public void Music_cross_fades_over_two_seconds_by_default_and_the_first_starts_without_a_fade()
    {
        Play("a");
        Near(1, Run(0.1f).Level(A));
        Play("b");
        Near(0.5f, Run(2.2f).Between(0.98f, 1.04f).Level(B));
        NuvoAudio.Stop(NuvoAudioType.Music);
        Assert.Equal(["a", "b", "none"], changes);
    }

    [Theory]
    [InlineData(Transition.Default)]
    [InlineData(Transition.Immediate)]
    [InlineData(Transition.OnlyFadeIn)]
    [InlineData(Transition.CrossFade)]
    public void Seamless_music_makes_no_transition_at_its_loop_point(Transition transition)
    {
        AddSeamless("loop", 0.2f, Tone(A, 0.8f), Tone(B, 0.8f)).AudioType = NuvoAudioType.Music;
        IAudioPlayer music = Play("loop").AsBGM().SetTransition(transition, 2f);
        Assert.True(Run(2).QuietestPeak() > 0.3f);
        Assert.Equal(["loop"], changes);
        Assert.Same(music, MusicPlayer.CurrentBGMPlayer!.GetInstanceWrapper());
    }

    [Fact]
    public void Replaced_chained_music_plays_its_ending_without_taking_the_role_back()
    {
        Add("chain", MulticlipsPlayMode.Chained, Tone(A, 0.5f), Tone(A, 0.5f), Tone(C, 0.3f)).AudioType = NuvoAudioType.Music;
        Start("chain");
        Play("b").AsBGM().SetTransition(Transition.Immediate);
        Assert.Equal([B, C], Run(0.3f).Between(0.1f, 0.3f).Heard(A, B, C));
        Run(0.2f);
        Assert.Equal(["chain", "b"], changes);
    }

    [Fact]
    public void Music_that_waits_for_one_already_being_stopped_starts_when_that_has_ended()
    {
        Start("a").Stop(0.2f);
        Play("b").AsBGM().SetTransition(Transition.OnlyFadeOut, 3f);
        Assert.Equal([B], Run(0.4f).Between(0.26f, 0.4f).Heard(A, B));
    }

    [Theory]
    [InlineData(Transition.Default)]
    [InlineData(Transition.CrossFade)]
    public void Waiting_music_is_ended_when_a_newer_one_takes_over(Transition newer)
    {
        Start("a");
        IAudioPlayer waiting = Play("b").AsBGM().SetTransition(Transition.Default, 0.3f);
        Run(0.1f);
        Play("c").AsBGM().SetTransition(newer, 0.1f);
        Run(0.6f);
        Assert.False(waiting.IsActive);
        Assert.Equal([A, C], Everything.Heard(A, B, C));
        Assert.Equal("c", changes[^1]);
    }

    [Fact]
    public void Delayed_music_whose_wait_outlasts_its_start_is_silent_and_then_plays_whole()
    {
        Add("jingle", NuvoAudioType.Music, Tone(B, 0.2f));
        Start("a");
        Play("jingle").AsBGM().SetTransition(Transition.OnlyFadeOut, 0.4f).SetDelay(0.1f);
        Recording heard = Run(1);
        Assert.Equal([A], heard.Between(0, 0.48f).Heard(A, B));
        Near(0.72f, heard.LastSound, 0.03f);
        AssertAllReturned();
    }

    [Theory]
    [InlineData(StopMode.Pause, 1)]
    [InlineData(StopMode.Mute, 0)]
    public void Replaced_music_can_be_kept_and_a_muted_one_needs_its_volume_set_again(StopMode mode, float levelAfterUnPause)
    {
        IAudioPlayer old = Start("a");
        Play("b").AsBGM().SetTransition(Transition.Immediate, mode);
        Near(0, SettledLevel(A));
        Assert.Equal(mode == StopMode.Mute, old.IsPlaying);
        old.UnPause();
        Near(levelAfterUnPause, SettledLevel(A));
        old.SetVolume(1);
        Near(1, SettledLevel(A));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Music_that_resumes_after_another_is_the_background_music_again(bool stopsTheOtherFirst)
    {
        IAudioPlayer map = Start("a"), battle = Replace("b");
        if (stopsTheOtherFirst)
            battle.Stop(0.1f);
        map.UnPause(0.1f);
        battle.Stop(0.1f);
        Run(0.3f);
        Assert.Equal("a", changes[^1]);

        Replace("c");

        Assert.Equal([C], Run(0.1f).Heard(A, B, C));
        Assert.Equal("c", changes[^1]);
    }

    [Fact]
    public void Music_that_fades_to_a_pause_resumes_after_the_music_of_the_menu()
    {
        Start("a");
        NuvoAudio.Pause(NuvoAudioType.Music, 0.5f);
        Play("b");
        Run(0.2f);
        NuvoAudio.Stop("b", 0.1f);
        NuvoAudio.UnPause(NuvoAudioType.Music, 0.1f);
        Run(0.3f);
        Near(1, SettledLevel(A));
    }

    [Fact]
    public void Music_that_is_replaced_just_as_its_turn_comes_is_paused_like_any_other()
    {
        // Its player is stepped before that of the music it waits for, so it notices the end a frame later.
        Add("click", Tone(100, 1));
        IAudioPlayer click = Play("click");
        Start("a");
        click.Stop(0);
        IAudioPlayer map = Play("b").AsBGM().SetTransition(Transition.OnlyFadeOut, Frame);
        Run(Frame);
        IAudioPlayer battle = Play("c").AsBGM().SetTransition(Transition.CrossFade, StopMode.Pause, 0);
        Assert.Equal([C], Run(0.2f).Between(0.05f, 0.2f).Heard(A, B, C));

        battle.Stop(0);
        map.UnPause();
        Assert.Equal([B], Run(0.2f).Between(0.05f, 0.2f).Heard(A, B, C));
    }

    [Fact]
    public void Every_listener_hears_of_the_latest_music_last()
    {
        string? last = null;
        NuvoAudio.OnBGMChanged += music =>
        {
            if (music?.ID.ID == "b")
                music.Stop(0f);
        };
        NuvoAudio.OnBGMChanged += music => last = music?.ID.ID;
        Start("b");
        Assert.Null(last);
        Assert.Null(MusicPlayer.CurrentBGMPlayer);
    }

    [Fact]
    public void An_error_while_starting_ends_that_play_and_frees_its_group()
    {
        DefaultPlaybackGroup group = Group(limit: 1);
        Start("a");
        NuvoAudio.Play("b", group).Result.AsBGM().SetTransition((Transition)9);
        Assert.Equal([A], Run(0.1f).Heard(A, B));
        Assert.StartsWith(nameof(ArgumentOutOfRangeException), Assert.Single(TakeLog()));
        Assert.Equal(0, group.CurrentPlayingCount);
    }

    private IAudioPlayer Replace(string id)
    {
        IAudioPlayer music = Play(id).AsBGM().SetTransition(Transition.CrossFade, StopMode.Pause, 0.1f);
        Run(0.3f);
        return music;
    }

    private IAudioPlayer Start(string id)
    {
        IAudioPlayer music = Play(id);
        Run(0.1f);
        return music;
    }
}
