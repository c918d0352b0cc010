namespace Audio.Tests;

/// <summary>What is heard where clips end, repeat and follow each other. It must not depend on the frame rate.</summary>
public sealed class SeamTests : AudioTest
{
    private const int Hum = 100;

    // A clip of this length ends at the crest of a wave.
    private const float CutLength = 1.0025f;

    public enum Sound
    {
        Plain,
        Trimmed,
        ShortFadeOut,
        LongFadeOut,
        FadesThatOverlap,
        Loop,
        LoopWithFades,
        SeamlessLoop,
        ShortSeamlessLoop,
        Chain,
        ChainWithPlainLoop,
    }

    public static TheoryData<Sound, int, float> Cases => [.. Enum.GetValues<Sound>().SelectMany(static sound =>
        new (Sound, int, float)[] { (sound, 60, 0.5f), (sound, 30, 1), (sound, 60, 1), (sound, 30, 1.5f), (sound, 60, 2) })];

    [Theory, MemberData(nameof(Cases))]
    public void A_clip_that_ends_loud_makes_no_click(Sound sound, int frameRate, float pitch)
    {
        AddHum(sound).Pitch = pitch;
        Play("hum");
        float ownStep = SoundRig.Amplitude * MathF.Tau * Hum * pitch / AudioOutput.SampleRate;
        Assert.InRange(Run(2.5f / pitch, 1f / frameRate).LargestStep, 0, 1.5f * ownStep);
    }

    [Theory]
    [InlineData(30, 1, false)]
    [InlineData(60, 1, false)]
    [InlineData(60, 2, false)]
    [InlineData(30, 1, true)]
    [InlineData(144, 1.3f, true)]
    public void A_looped_hum_sounds_like_one_long_tone(int frameRate, float pitch, bool isSeamless)
    {
        NuvoAudioClip clip = Tone(Hum, 1.1625f);
        clip.StartPosition = 0.0525f;
        clip.EndPosition = 0.1f;
        AudioEntity entity = Add("hum", clip);
        (entity.Loop, entity.SeamlessLoop) = (!isSeamless, isSeamless);
        entity.Pitch = pitch;
        Play("hum");

        // Without the 5 ms in which a sound fades in that starts within a wave.
        float[] heard = Run(5, 1f / frameRate).Samples[240..];

        double Expected(int sample) => SoundRig.Amplitude * Math.Sin(Math.Tau * Hum * (0.0525 + (double)sample / AudioOutput.SampleRate * pitch));
        Assert.InRange(heard.Select((sample, i) => Math.Abs(sample - Expected(i + 240))).Max(), 0, 0.01f);
    }

    [Theory]
    [InlineData(30, 1)]
    [InlineData(60, 2)]
    public void A_seamless_loop_without_a_transition_time_sounds_like_one_long_tone(int frameRate, float pitch)
    {
        AudioEntity entity = Add("hum", Tone(Hum, 1));
        entity.SeamlessLoop = true;
        entity.Pitch = pitch;
        Play("hum");
        float[] heard = Run(5, 1f / frameRate).Samples;
        double Expected(int sample) => SoundRig.Amplitude * Math.Sin(Math.Tau * Hum * pitch * sample / AudioOutput.SampleRate);
        Assert.InRange(heard.Select((sample, i) => Math.Abs(sample - Expected(i))).Max(), 0, 0.01f);
    }

    [Theory]
    [InlineData(30)]
    [InlineData(60)]
    public void The_trimmed_end_of_a_clip_is_not_heard(int frameRate)
    {
        NuvoAudioClip clip = Tone(400, 1);
        clip.EndPosition = 0.495f;
        Add("beep", clip);
        Play("beep");
        Near(0.505f, Run(1, 1f / frameRate).LastSound, 0.001f);
    }

    [Theory]
    [InlineData(30, 1, 0.1f)]
    [InlineData(60, 2, 0.1f)]
    [InlineData(30, 1, 0.01f)]
    public void Seamless_passes_follow_each_other_on_the_sample(int frameRate, float pitch, float transition)
    {
        // Each pass begins with the phase that the last one has reached there.
        AddSeamless("hum", transition, Tone(Hum, 1 + transition)).Pitch = pitch;
        Play("hum");
        Recording heard = Run(5, 1f / frameRate);
        Assert.True(heard.QuietestPeak() > 0.8f * SoundRig.Amplitude, $"The level dips to {heard.QuietestPeak()}.");
        double waves = (double)Hum * pitch * (heard.Samples.Length - 1) / AudioOutput.SampleRate;
        Near(SoundRig.Amplitude * (float)Math.Sin(Math.Tau * waves), heard.Samples[^1], 0.01f);
    }

    [Fact]
    public void The_next_pass_is_ready_before_the_seam_so_that_a_long_frame_leaves_no_gap()
    {
        AddSeamless("hum", 0, Tone(Hum, 1));
        Play("hum");
        Run(0.92f);
        Assert.Equal(2, Manager.GetCurrentAudioPlayers().Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_stop_or_pause_shortly_before_a_seam_is_heard_at_once(bool isPause)
    {
        AddSeamless("gunfire", 0.05f, Tone(400, 1));
        IAudioPlayer play = Play("gunfire");
        Run(0.88f);
        if (isPause)
            play.Pause(0f);
        else
            play.Stop(0f);
        Assert.InRange(Run(0.3f).LastSound, 0, 0.01f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_volume_fade_goes_on_across_a_seam(bool isOfType)
    {
        Manager.Setting.DefaultFadeOutEase = Ease.Linear;
        AddSeamless("hum", 0.1f, Tone(400, 1));
        IAudioPlayer play = Play("hum");
        Run(0.5f);
        if (isOfType)
            NuvoAudio.SetVolume(NuvoAudioType.SFX, 0, 1);
        else
            play.SetVolume(0, 1);
        Near(0.3f, Run(0.8f).Between(0.65f, 0.75f).Level(400), 0.03f);
    }

    [Fact]
    public void A_seamless_loop_that_fades_to_a_stop_goes_on_beyond_its_seam()
    {
        AddSeamless("hum", 0.1f, HumFromCrest(2));
        IAudioPlayer hum = Play("hum");
        Run(1.6f);
        hum.Stop(1);
        Recording heard = Run(1.1f);
        Assert.InRange(heard.Between(0.5f, 0.6f).Level(Hum), 0.2f, 0.4f);
        Assert.InRange(heard.LargestStep, 0, 0.02f);
        AssertAllReturned();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_loop_whose_edges_an_encoder_has_changed_goes_on_without_a_click(bool isSeamless)
    {
        AudioEntity entity = Add("drone", HumFromCrest(1, lossAtEnd: 0.03f));
        (entity.Loop, entity.SeamlessLoop) = (!isSeamless, isSeamless);
        Play("drone");
        Assert.InRange(Run(3).Between(0.1f, 3).LargestStep, 0, 0.02f);
    }

    [Fact]
    public void A_seamless_loop_of_random_volume_draws_it_for_each_pass_and_makes_no_click()
    {
        AudioEntity entity = Add("hum", HumFromCrest(1));
        entity.SeamlessLoop = true;
        entity.RandomFlags = RandomFlag.Volume;
        entity.VolumeRandomRange = 0.5f;
        Play("hum");
        Recording heard = Run(3).Between(0.1f, 3);
        Assert.InRange(heard.LargestStep, 0, 0.02f);
        Assert.Equal(3, new[] { 0.4f, 1.4f, 2.4f }.Select(start => MathF.Round(heard.Between(start, start + 0.1f).Level(Hum), 2)).Distinct().Count());
    }

    [Fact]
    public void A_seamless_loop_of_random_pitch_draws_it_for_each_pass()
    {
        AudioEntity entity = Add("shot", Tone(1000, 0.5f));
        entity.SeamlessLoop = true;
        entity.RandomFlags = RandomFlag.Pitch;
        entity.PitchRandomRange = 0.4f;
        Play("shot");
        Recording heard = Run(3);
        int[] waves = [.. new[] { 0.2f, 1.2f, 2.2f }.Select(start => heard.Between(start, start + 0.1f).Samples).Select(
            static samples => samples.Zip(samples[1..]).Count(static pair => pair.First < 0 && pair.Second >= 0))];
        Assert.True(waves.Distinct().Count() > 1, string.Join(" ", waves));
    }

    [Fact]
    public void The_loop_of_a_chained_sound_without_a_transition_time_makes_no_click_and_leads_to_its_ending()
    {
        AudioEntity engine = Add("engine", MulticlipsPlayMode.Chained, Tone(200, 0.3f), HumFromCrest(1), Tone(400, 0.3f));
        engine.SeamlessLoop = true;
        IAudioPlayer play = Play("engine");
        Assert.InRange(Run(4).Between(0.4f, 4).LargestStep, 0, 0.02f);
        play.Stop();
        Assert.Equal([400], Run(0.5f).Between(0.01f, 0.5f).Heard(Hum, 400));
        AssertAllReturned();
    }

    [Fact]
    public void The_ending_of_a_chained_sound_that_fades_to_a_stop_is_not_repeated()
    {
        Add("engine", MulticlipsPlayMode.Chained, Tone(200, 0.3f), Tone(300, 0.3f), Tone(400, 0.3f));
        IAudioPlayer engine = Play("engine");
        Run(0.5f);
        engine.Stop();
        Run(0.1f);
        engine.Stop(1);
        Near(0.2f, Run(1).LastSound);
    }

    [Fact]
    public void A_pitch_glide_goes_on_across_a_seam()
    {
        AddSeamless("hum", 0.1f, Tone(400, 1));
        IAudioPlayer play = Play("hum");
        Run(0.5f);
        play.SetPitch(2, 1);
        Recording heard = Run(0.8f).Between(0.65f, 0.75f);
        Near(400 * 1.7f, heard.Samples.Zip(heard.Samples.Skip(1)).Count(static pair => pair.First < 0 && pair.Second >= 0) / 0.1f, 20);
    }

    [Fact]
    public void A_pass_whose_pitch_glides_to_zero_after_its_hand_over_returns_its_player()
    {
        AddSeamless("hum", 0.1f, Tone(Hum, 0.3f));
        IAudioPlayer play = Play("hum");
        Run(0.14f);
        play.SetPitch(0, 0.2f);
        Run(0.5f);
        Assert.Single(Manager.GetCurrentAudioPlayers());
        play.Stop(0);
        Run(0.1f);
        AssertAllReturned();
    }

    /// <summary>A hum that starts and ends at the crest of a wave.</summary>
    private static NuvoAudioClip HumFromCrest(int seconds, float lossAtEnd = 0)
    {
        float[] samples = [.. Enumerable.Range(0, seconds * 48_000).Select(
            i => SoundRig.Amplitude * (1 - lossAtEnd * i / (seconds * 48_000)) * MathF.Cos(MathF.Tau * Hum * i / 48_000))];
        var clip = SoundClip.Create("hum", samples.Length, 1, 48_000, streamed: false);
        clip.Write(samples, 0);
        return new NuvoAudioClip { AudioClip = clip };
    }

    private AudioEntity AddHum(Sound sound)
    {
        NuvoAudioClip clip = Tone(Hum, CutLength);
        (clip.FadeIn, clip.FadeOut) = sound switch
        {
            Sound.ShortFadeOut => (0, 0.02f),
            Sound.LongFadeOut => (0, 0.5f),
            Sound.LoopWithFades => (0.05f, 0.1f),
            Sound.FadesThatOverlap => (0.8f, 0.8f),
            _ => (0, 0),
        };
        clip.EndPosition = sound == Sound.Trimmed ? 0.5f : 0;
        AudioEntity entity = Add("hum", clip, Tone(Hum, CutLength), Tone(Hum, CutLength));
        bool isChain = sound is Sound.Chain or Sound.ChainWithPlainLoop;
        entity.MulticlipsPlayMode = isChain ? MulticlipsPlayMode.Chained : MulticlipsPlayMode.Sequence;
        entity.Loop = sound is Sound.Loop or Sound.LoopWithFades or Sound.ChainWithPlainLoop;
        entity.SeamlessLoop = sound is Sound.SeamlessLoop or Sound.ShortSeamlessLoop;
        entity.TransitionTime = sound == Sound.SeamlessLoop ? 0.1f : 0.02f;
        return entity;
    }
}
