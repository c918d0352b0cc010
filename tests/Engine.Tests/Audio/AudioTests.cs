using Engine.Application;
using Engine.Assets;
using Engine.Audio;
using Engine.Hosting;
using Engine.Scene;
using SDL;

namespace Engine.Tests.Audio;

public sealed class AudioTests
{
    private const string MixerText = """
        { "parameters": { "Master": 0, "Cutoff": 22000, "Track1": -80, "Send": -80 },
          "groups": [ { "path": "Master", "volume": "Master" },
            { "path": "Master/Effect", "effects": [ { "lowPass": "Cutoff" } ] },
            { "path": "Master/Track1", "volume": "Track1", "sends": [ { "to": "Master/Effect", "volume": "Send" } ] } ] }
        """;

    internal static SoundClip Sine(float seconds, float pitch = 1000, int frequency = 48000, float amplitude = 0.5f)
    {
        SoundClip clip = SoundClip.Create("sine", (int)(seconds * frequency), 1, frequency, streamed: false);
        var samples = new float[clip.Samples];
        for (int i = 0; i < samples.Length; i++)
            samples[i] = amplitude * (float)Math.Sin((double)i * pitch / frequency * Math.Tau);
        Assert.True(clip.Write(samples, 0));
        return clip;
    }

    private static AudioEmitter Emitter(SoundClip clip)
    {
        AudioEmitter emitter = new SceneObject("sound").Add<AudioEmitter>();
        emitter.Clip = clip;
        return emitter;
    }

    private static Mixer LoadMixer()
    {
        Bundle bundle = Bundle.Open(Assets.Content.Write(Folders.Temporary, "sounds.bundle", ("main.mixer", MixerText),
            ("ring.mixer", """{ "parameters": {}, "groups": [ { "path": "A", "out": "B" }, { "path": "B", "out": "A" } ] }""")))!;
        Assert.Null(bundle.Load<Mixer>("ring.mixer"));
        return bundle.Load<Mixer>("main.mixer")!;
    }

    private static float Peak(HeadlessHost host, int channel = 0) => host.Sound.Where((_, i) => i % 2 == channel).Max(MathF.Abs);

    [Fact]
    public void A_sound_goes_through_its_group_to_the_master()
    {
        using var host = new HeadlessHost();
        Mixer mixer = LoadMixer();
        Assert.Equal(["Master", "Effect", "Track1"], mixer.FindGroups("Master").Select(group => group.Name));
        Assert.Single(host.Entries);
        AudioEmitter emitter = Emitter(Sine(10));
        emitter.Output = mixer.FindGroups("Track1")[0];
        Assert.True(mixer.Set("Track1", 0) && mixer.Set("Master", -6.0206f));
        Assert.False(mixer.Set("Nobody", 0));
        Assert.True(mixer.TryGet("Master", out float master));
        Assert.Equal(-6.0206f, master);
        emitter.Play();
        host.Step(0.1f);
        Assert.Equal(9600, host.Sound.Length);
        Assert.Equal(0.25f, Peak(host), 4);
        mixer.Set("Track1", -80);
        host.Step(0.1f);
        // The gain ramps down over 5 ms instead of jumping.
        Assert.True(Peak(host) > 0.1f);
        host.Step(0.1f);
        Assert.Equal(0, Peak(host));
        mixer.Set("Send", 0);
        mixer.Set("Cutoff", 100);
        host.Step(0.1f, 2);
        Assert.InRange(Peak(host), 0.001f, 0.05f);
    }

    [Fact]
    public void A_sound_ends_by_itself_and_keeps_its_last_position()
    {
        using var host = new HeadlessHost();
        AudioEmitter emitter = Emitter(Sine(0.01f));
        Assert.False(emitter.IsPlaying);
        emitter.Play();
        Assert.True(emitter.IsPlaying);
        host.Step(0.1f);
        Assert.Equal((false, 480), (emitter.IsPlaying, emitter.SamplePosition));
        Assert.Equal(0, host.Sound[480 * 2]);
        emitter.Play();
        Assert.Equal(0, emitter.SamplePosition);
        host.Step(0.005f);
        Assert.Equal((true, 240), (emitter.IsPlaying, emitter.SamplePosition));
        emitter.Stop();
        Assert.Equal((false, 0), (emitter.IsPlaying, emitter.SamplePosition));
        emitter.SamplePosition = 100;
        emitter.Play();
        Assert.Equal(100, emitter.SamplePosition);
        emitter.Loop = true;
        host.Step(0.1f);
        Assert.Equal(100, emitter.SamplePosition);
        emitter.Clip = Sine(1);
        Assert.False(emitter.IsPlaying);
    }

    private sealed class Shot : StageBehaviour
    {
        protected override void OnEnabled() => SceneObject.GetBelow<AudioEmitter>(inactive: true)!.PlayAfter(0.15f);
    }

    [Fact]
    public void A_script_can_play_a_sound_of_its_object_whenever_that_is_shown()
    {
        using var host = new HeadlessHost();
        var shot = new SceneObject("shot") { Active = false };
        shot.Add<Shot>();
        AudioEmitter emitter = Emitter(Sine(1));
        emitter.Transform.SetParent(shot.Transform, keepWorld: false);
        for (int use = 0; use < 2; use++)
        {
            shot.Active = true;
            host.Step(0.1f);
            Assert.Equal(0, Peak(host));
            host.Step(0.1f);
            Assert.Equal(0.5f, Peak(host), 3);
            shot.Active = false;
            host.Step(0.1f);
        }
    }

    [Fact]
    public void Scheduled_starts_and_ends_are_sample_accurate()
    {
        using var host = new HeadlessHost();
        AudioEmitter emitter = Emitter(Sine(1, amplitude: 1));
        host.Step(0.1f);
        emitter.PlayAt(AudioOutput.Clock + 0.01);
        emitter.MoveStart(AudioOutput.Clock + 0.02);
        emitter.EndAt(AudioOutput.Clock + 0.05);
        Assert.True(emitter.IsPlaying);
        host.Step(0.01f);
        Assert.Equal((true, 0), (emitter.IsPlaying, emitter.SamplePosition));
        host.Step(0.03f);
        Assert.Equal(0, host.Sound[480 * 2]);
        Assert.Equal(MathF.Sin(MathF.Tau / 48), host.Sound[481 * 2], 4);
        emitter.MoveStart(AudioOutput.Clock + 5);
        host.Step(0.02f);
        Assert.False(emitter.IsPlaying);
        Assert.True(host.Sound[470 * 2 + 1] != 0 && host.Sound[481 * 2 + 1] == 0);
        Assert.Equal(0.16, AudioOutput.Clock, 6);
    }

    [Fact]
    public void Pitch_pause_and_seeking_move_the_position()
    {
        using var host = new HeadlessHost();
        // Half the output's rate: every second sample lies between two of the clip's.
        AudioEmitter emitter = Emitter(Sine(1, 500, 24000));
        emitter.Play();
        host.Step(0.1f);
        Assert.Equal((2400, 0.1f), (emitter.SamplePosition, emitter.Time));
        Assert.Equal(0.5f, Peak(host), 3);
        emitter.Pitch = 2;
        host.Step(0.1f);
        Assert.Equal(7200, emitter.SamplePosition);
        emitter.Pause();
        host.Step(0.1f);
        Assert.Equal((false, 7200), (emitter.IsPlaying, emitter.SamplePosition));
        emitter.Resume();
        emitter.Time = 0.5f;
        emitter.Pitch = -1;
        host.Step(0.1f);
        Assert.Equal(9600, emitter.SamplePosition);
        emitter.Pitch = 0;
        host.Step(1);
        Assert.Equal((true, 9600), (emitter.IsPlaying, emitter.SamplePosition));
        emitter.Pitch = -1;
        host.Step(1);
        Assert.Equal((false, 0), (emitter.IsPlaying, emitter.SamplePosition));
    }

    [Theory]
    [InlineData(Rolloff.Logarithmic, 10, 0.1, 0.2)]
    [InlineData(Rolloff.Logarithmic, 1000, 0.01, 0.02)]
    [InlineData(Rolloff.Linear, 51, 0.5, 1)]
    [InlineData(Rolloff.Custom, 50, 0.25, 0.5)]
    public void A_positional_sound_is_attenuated_by_distance_and_panned_by_direction(Rolloff rolloff, float distance, float middle, float aside)
    {
        using var host = new HeadlessHost();
        AudioEmitter emitter = Emitter(Sine(10, amplitude: 1));
        emitter.SpatialBlend = 1;
        emitter.Rolloff = rolloff;
        emitter.MaxDistance = rolloff == Rolloff.Linear ? 101 : 100;
        emitter.SetCurve(AudioCurve.CustomRolloff, new Curve(new(0, 0.25f), new(1, 0.25f)));
        emitter.Transform.Position = new(0, 0, distance);
        emitter.Play();
        host.Step(0.1f);
        Assert.Equal(middle, Peak(host), 3);
        Assert.Equal(middle, Peak(host, 1), 3);
        emitter.Transform.Position = new(distance, 0, 0);
        host.Step(0.1f, 2);
        host.Step(0.1f);
        Assert.Equal(0, Peak(host), 3);
        Assert.Equal(middle, Peak(host, 1), 3);
        Assert.True(aside > middle);
    }

    private sealed class Changer : StageBehaviour, ISampleListener
    {
        public void ReadSamples(float[] block, int channels)
        {
            for (int i = 0; i < block.Length; i += channels)
                block[i] = 0.125f;
        }
    }

    [Fact]
    public void Filters_and_sample_listeners_process_the_emitter_on_their_object()
    {
        using var host = new HeadlessHost();
        AudioEmitter emitter = Emitter(Sine(10, 12000));
        emitter.Play();
        Type[] filters =
            [typeof(LowPassFilter), typeof(HighPassFilter), typeof(DistortionFilter), typeof(EchoFilter), typeof(ChorusFilter), typeof(ReverbFilter)];
        foreach (Type filter in filters)
            emitter.SceneObject.Add(filter);
        emitter.SceneObject.Get<EchoFilter>()!.WetMix = 0;
        host.Step(0.1f);
        Assert.Equal(0.5f, Peak(host), 3);
        var pass = emitter.SceneObject.Get<LowPassFilter>()!;
        pass.CutoffCurve = new Curve(new CurveKey(0, 1));
        pass.Cutoff = 500;
        host.Step(0.1f, 2);
        host.Step(0.1f);
        Assert.InRange(Peak(host), 0.0001f, 0.01f);
        EngineObject.Destroy(pass);
        host.Step(0.1f);
        host.Step(0.1f);
        Assert.Equal(0.5f, Peak(host), 3);
        emitter.SceneObject.Add<Changer>();
        host.Step(0.1f);
        Assert.Equal(0.125f, Peak(host), 3);
        Assert.Equal(0.5f, Peak(host, 1), 3);
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void The_spectrum_of_a_sine_peaks_in_its_frequency_bin()
    {
        using var host = new HeadlessHost();
        AudioEmitter emitter = Emitter(Sine(10, 3000, amplitude: 1));
        emitter.Play();
        host.Step(0.5f);
        var bins = new float[1024];
        emitter.ReadSpectrum(bins, 0, SpectrumWindow.Blackman);
        Assert.Equal(128, Array.IndexOf(bins, bins.Max()));
        Assert.Equal(1, bins[128], 2);
        var output = new float[256];
        emitter.ReadOutput(output, 1);
        Assert.Equal(1, output.Max(), 2);
    }

    [Fact]
    public unsafe void The_audio_clock_runs_without_a_device_and_goes_on_when_one_appears()
    {
        using var host = new HeadlessHost();
        var renderer = new SoundRenderer();
        try
        {
            SetDriver("none");
            using var device = new AudioDevice(renderer);
            device.Check();
            Assert.True(device.IsSilent);
            WaitForSamples();

            SetDriver("dummy");
            device.Check();
            Assert.False(device.IsSilent);
            WaitForSamples();
            device.Check();
            Assert.False(device.IsSilent);
        }
        finally
        {
            SDL3.SDL_UnsetEnvironmentVariable(SDL3.SDL_GetEnvironment(), SDL3.SDL_HINT_AUDIO_DRIVER);
            SDL3.SDL_ResetHint(SDL3.SDL_HINT_AUDIO_DRIVER);
        }

        // In SDL's environment, since the device resets the hint on machines that may have a sound card.
        static void SetDriver(string name) => SDL3.SDL_SetEnvironmentVariable(SDL3.SDL_GetEnvironment(), SDL3.SDL_HINT_AUDIO_DRIVER, name, true);

        void WaitForSamples()
        {
            long target = renderer.Clock + 4800;
            Assert.True(SpinWait.SpinUntil(() => renderer.Clock > target, TimeSpan.FromSeconds(Waiting.Timeout)));
        }
    }

    [Fact]
    public void Playback_allocates_nothing()
    {
        using var host = new HeadlessHost();
        AudioEmitter emitter = Emitter(Sine(10));
        emitter.SceneObject.Add<LowPassFilter>().Cutoff = 1000;
        emitter.Loop = true;
        emitter.Play();
        Assert.Equal(0, Allocations.Of(() => host.Step(0.01f), times: 50));
    }
}
