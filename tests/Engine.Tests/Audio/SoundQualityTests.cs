/*
 * Plays a steady tone through a real mixer, changes one thing at a time and measures the samples
 * the host renders. The constructor leaves the tone playing on Track1, so each test begins with a
 * sounding emitter and must call Play again after it swaps the clip. Record steps the host and
 * returns the left channel; AssertNoClick builds on it to compare each sample with the one before,
 * also across a change. Encode makes real audio files with ffmpeg for the decoding tests, which
 * therefore need that program on the path.
 */
using System.Diagnostics;
using System.Text;
using Engine.Application;
using Engine.Assets;
using Engine.Audio;
using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Audio;

/// <summary>Judges the rendered samples: clicks, bursts, false tones and gaps.</summary>
public sealed class SoundQualityTests : IDisposable
{
    /// <summary>
    /// These give a ToneStep of 0.5 * 6.283 * 217 / 48000 = 0.0142.
    /// </summary>
    private const float ToneHz = 217, Amplitude = 0.5f;

    // The largest step between two samples of the undisturbed tone.
    private const float ToneStep = Amplitude * MathF.Tau * ToneHz / 48000;

    private const string MixerText = """
        { "parameters": { "Master": 0, "Low": 22000, "High": 10, "Track1": 0, "Track2": 0 },
          "groups": [ { "path": "Master", "volume": "Master", "effects": [ { "lowPass": "Low" }, { "highPass": "High" } ] },
            { "path": "Master/Track1", "volume": "Track1" }, { "path": "Master/Track2", "volume": "Track2" } ] }
        """;

    private readonly HeadlessHost host = new();
    private readonly Mixer mixer;
    private readonly AudioEmitter emitter;

    /// <summary>
    /// The host is a field initialiser, so it exists before this body creates scene objects.
    /// </summary>
    public SoundQualityTests()
    {
        mixer = Bundle.Open(Assets.Content.Write(Folders.Temporary, "mixer.bundle", ("main.mixer", MixerText)))!.Load<Mixer>("main.mixer")!;
        emitter = new SceneObject("sound").Add<AudioEmitter>();
        emitter.Clip = AudioTests.Sine(20, ToneHz);
        emitter.Output = Track(1);
        emitter.Play();
    }

    public void Dispose() => host.Dispose();

    /// <summary>
    /// The two frame lengths put a change between long blocks and between blocks of about 96
    /// samples. The calls build on each other: Resume needs the Pause before it, and the later Play
    /// needs the Stop.
    /// </summary>
    [Theory]
    [InlineData(1f / 60)]
    [InlineData(0.002f)]
    public void Transport_and_routing_changes_make_no_click(float frameSeconds) => AssertNoClick(frameSeconds, 1.1f,
        emitter.Pause, emitter.Resume, () => emitter.Time = 3.0011f, () => emitter.Output = Track(2), () => emitter.Output = null, emitter.Stop,
        () =>
        {
            // 1.0011 s is 217.24 waves into the tone, almost at its crest, and so is the 3.0011 s
            // used above. Without a fade the jump would be near 0.5, about 35 times the tone's own
            // step.
            emitter.Time = 1.0011f;
            emitter.Play();
        },
        () => emitter.SceneObject.Active = false);

    /// <summary>
    /// One cutoff of each pair lies close to the rest value and the other far from it, so the
    /// filter is switched in both where it hardly matters and where it changes much.
    /// </summary>
    [Theory]
    [InlineData("Low", 21000, 22000)]
    [InlineData("Low", 300, 22000)]
    [InlineData("High", 20, 10)]
    [InlineData("High", 2000, 10)]
    public void A_mixer_filter_leaves_and_reaches_its_bypass_without_a_click(string parameter, float cutoff, float rest)
    {
        Action set = () => mixer.Set(parameter, cutoff), reset = () => mixer.Set(parameter, rest);
        AssertNoClick(1f / 60, 1.3f, set, reset, set, emitter.Stop, emitter.Play, reset);
        // Back at rest, the filter must leave the level of the tone as it was.
        Assert.Equal(Amplitude, Record(0.1f).Max(), 3);
    }

    [Theory]
    [InlineData(typeof(EchoFilter))]
    [InlineData(typeof(ChorusFilter))]
    [InlineData(typeof(ReverbFilter))]
    public void An_effect_is_added_outlasts_a_stop_and_is_destroyed_without_a_click(Type kind)
    {
        // Declared outside because the first change creates the filter that the last one destroys.
        Component filter = null!;
        AssertNoClick(1f / 60, 2, () => filter = AddAudible(kind), emitter.Stop, emitter.Play, () => EngineObject.Destroy(filter));
    }

    /// <summary>
    /// The next sound goes to the same track, to another one, or to no group at all.
    /// </summary>
    [Theory]
    [InlineData(1, false)]
    [InlineData(2, false)]
    [InlineData(0, false)]
    [InlineData(0, true)]
    public void A_faded_out_sound_stays_silent_when_its_emitter_is_reused(int nextTrack, bool hasEcho)
    {
        Component? echo = hasEcho ? AddAudible(typeof(EchoFilter)) : null;
        mixer.Set("Track1", -80);
        // Lets the fade to silence finish before the track is opened again.
        Record(0.1011f);
        EngineObject.Destroy(echo);
        // The new clip is pure silence, so a sample other than 0 can only be left over from the
        // old tone or its echo.
        emitter.Clip = AudioTests.Sine(1, amplitude: 0);
        emitter.Output = nextTrack == 0 ? null : Track(nextTrack);
        mixer.Set("Track1", 0);
        emitter.Play();
        Assert.Equal(0, Record(0.1f).Max(MathF.Abs));
    }

    [Fact]
    public void A_sound_that_starts_silent_does_not_inherit_the_gain_of_its_track()
    {
        emitter.Clip = AudioTests.Sine(1, amplitude: 0);
        emitter.Play();
        // The silent clip plays while the track is fully open. The audible one that follows must
        // start at the muted gain, not glide down from the open one.
        Record(0.1f);
        emitter.Clip = AudioTests.Sine(1);
        mixer.Set("Track1", -80);
        emitter.Play();
        Assert.Equal(0, Record(0.1f).Max(MathF.Abs));
    }

    [Fact]
    public void An_echo_does_not_come_back_when_its_object_is_activated_again()
    {
        AddAudible(typeof(EchoFilter));
        Record(0.1f);
        emitter.SceneObject.Active = false;
        // The echo is cut off while it still holds sound. After the swap to a silent clip,
        // anything heard would come from its old buffer.
        Record(1);

        emitter.Clip = AudioTests.Sine(1, amplitude: 0);
        emitter.SceneObject.Active = true;

        Assert.Equal(0, Record(0.1f).Max(MathF.Abs));
    }

    [Fact]
    public void NaN_is_refused_and_poisons_no_filter()
    {
        // Puts the low-pass filter of Master to work. Both emitters pass through it, so a NaN that
        // got into its memory would spoil the good tone as well.
        mixer.Set("Low", 5000);
        emitter.Pitch = float.NaN;
        emitter.Volume = float.NaN;
        emitter.Time = float.NaN;
        Assert.False(mixer.Set("Master", float.NaN));
        // One warning for each of the four refused values above; counted before the broken emitter
        // sets more of them.
        Assert.Equal(4, host.Entries.Count(entry => entry.Kind == LogKind.Warning));

        AudioEmitter broken = new SceneObject("broken").Add<AudioEmitter>();
        broken.Clip = AudioTests.Sine(1, amplitude: float.NaN);
        broken.Output = Track(2);
        broken.Pan = float.NaN;
        broken.SceneObject.Add<EchoFilter>().DecayRatio = float.NaN;
        broken.Play();
        Record(0.1f);
        Assert.Equal(Amplitude, Record(0.1f).Max(MathF.Abs), 2);
    }

    [Theory]
    [InlineData(44100, 10000)]
    [InlineData(44100, 17000)]
    [InlineData(22050, 8000)]
    [InlineData(96000, 10000)]
    [InlineData(96000, 30000)]
    public void Resampling_adds_nothing_above_minus_60_dB(int frequency, int tone)
    {
        emitter.Clip = AudioTests.Sine(1, tone, frequency);
        emitter.Play();
        float[] heard = Record(0.2f);
        // Compares samples 4800 to 9599, after the start has settled, with the ideal tone. A tone
        // of 30000 Hz cannot exist at 48000 samples a second, so silence is expected there.
        double error = Enumerable.Range(4800, 4800)
            .Average(i => Math.Pow(heard[i] - (tone < 24000 ? Amplitude * Math.Sin(Math.Tau * tone * i / 48000) : 0), 2));
        // The error is measured against the power of the tone, 0.125, so -60 dB allows a mean
        // square of 1.25e-7. No error at all gives minus infinity, hence the lower bound.
        Assert.InRange(10 * Math.Log10(error / (Amplitude * Amplitude / 2)), double.NegativeInfinity, -60);
    }

    [Fact]
    public void Setting_only_a_decay_time_makes_a_reverb_audible_and_a_clone_keeps_its_preset()
    {
        var reverb = emitter.SceneObject.Add<ReverbFilter>();
        reverb.DecayTime = 3;
        Record(0.3f);
        emitter.Stop();
        Record(0.2f);
        // The tone stopped 0.2 s ago, so what is heard now is the reverb's tail.
        Assert.InRange(Record(0.1f).Max(), 0.01f, 1);
        reverb.Preset = ReverbPreset.Hall;
        Assert.Equal(ReverbPreset.Hall, EngineObject.Clone(emitter.SceneObject).Get<ReverbFilter>()!.Preset);
    }

    [Theory]
    [InlineData(44100, 2, "Lavc")]
    [InlineData(22050, 1, "Lavc")]
    [InlineData(44100, 2, "LAME")]
    public void An_MP3_file_has_the_length_and_start_of_its_source(int frequency, int channels, string encoder)
    {
        SoundClip clip = Encode("tone.mp3", $"aevalsrc=0.5*sin(2*PI*440*t):s={frequency}:c={channels}c:d=1", encoder);
        Assert.Equal(frequency, clip.Samples);
        var samples = new float[1000 * channels];
        clip.Read(samples, 2000);
        // At 44100 Hz one frame moves the tone by up to 0.031 and two by 0.063, so a start that is
        // off by two frames breaks the tolerance.
        Assert.All(Enumerable.Range(0, 1000), i => Assert.Equal(0.5 * Math.Sin(Math.Tau * 440 * (2000 + i) / frequency), samples[i * channels], 0.04));
    }

    [Fact]
    public void The_centre_of_a_surround_WAV_is_heard_on_both_sides_and_a_surround_Ogg_is_refused()
    {
        // The third channel of 5.1 is the centre; the others are silent.
        const string centreOnly = "aevalsrc=0|0|0.5*sin(2*PI*440*t)|0|0|0:c=5.1:d=0.3";
        Assert.Null(Encode("centre.ogg", centreOnly));
        Assert.Contains("mono or stereo", Assert.Single(host.Entries).Text);
        emitter.Clip = Encode("centre.wav", centreOnly);
        emitter.Play();
        Record(0.1f);
        host.Step(0.1f);
        // 0.354 is 0.5 divided by the square root of 2, the centre's share in each side.
        Assert.All([0, 1], channel => Assert.Equal(0.354, host.Sound.Where((_, i) => i % 2 == channel).Max(), 0.03));
    }

    /// <param name="encoder">The four letters by which the encoder of an MP3 file names itself.</param>
    private static SoundClip Encode(string name, string source, string encoder = "Lavc")
    {
        string path = Path.Combine(Folders.Temporary, name);
        using (Process made = Process.Start("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", source, path]))
            made.WaitForExit();
        byte[] file = File.ReadAllBytes(path);
        // Overwrites the first such name in place. The replacement must also have four letters, or
        // it would run over the bytes that follow. Files without the name stay as they are.
        if (file.AsSpan().IndexOf("Lavc"u8) is >= 0 and var named)
            Encoding.ASCII.GetBytes(encoder).CopyTo(file, named);
        Bundle.Write(path + ".bundle", [(name, file)]);
        return Bundle.Open(path + ".bundle")!.Load<SoundClip>(name)!;
    }

    private MixerGroup Track(int number) => mixer.FindGroups("Track" + number)[0];

    /// <summary>
    /// Sets enough delay, wet signal or preset for the effect to be heard; a kind without a case
    /// keeps its defaults.
    /// </summary>
    private Component AddAudible(Type kind)
    {
        Component filter = emitter.SceneObject.Add(kind);
        switch (filter)
        {
            case EchoFilter echo:
                (echo.Delay, echo.WetMix) = (31, 0.5f);
                break;
            case ChorusFilter chorus:
                (chorus.Delay, chorus.WetMix1) = (21, 0.5f);
                break;
            case ReverbFilter reverb:
                reverb.Preset = ReverbPreset.Room;
                break;
        }

        return filter;
    }

    /// <summary>The left channel of the next frames.</summary>
    private float[] Record(float seconds, float frameSeconds = 0)
    {
        // Without a frame length the time is one single frame. Otherwise the count is cut to whole
        // frames: 0.12 s at 1/60 s gives 7, not 7.2.
        host.Step(frameSeconds > 0 ? frameSeconds : seconds, frameSeconds > 0 ? (int)(seconds / frameSeconds) : 1);
        return [.. host.Sound.Where((_, i) => i % 2 == 0)];
    }

    /// <param name="tolerance">The largest step allowed, as a multiple of the tone's own.</param>
    private void AssertNoClick(float frameSeconds, float tolerance, params Action[] changes)
    {
        // The last sample before the first change is kept, so a jump right at the change counts
        // too.
        float previous = Record(0.1011f)[^1];
        for (int change = 0; change < changes.Length; change++)
        {
            changes[change]();
            foreach (float sample in Record(0.12f, frameSeconds))
            {
                Assert.True(Math.Abs(sample - previous) <= ToneStep * tolerance, $"Change {change} makes a step of {sample - previous}.");
                previous = sample;
            }
        }
    }
}
