/*
 * Drives one looping tone through a random series of calls on its emitter, its filters and its
 * mixer, and checks the samples the host renders. Each test seeds the shared random source first,
 * so a failing seed replays the same calls. StepWithCalls then makes up to two calls per frame,
 * steps the host by a random length and returns the left channel, which the test scans. The
 * emitter, the mixer and the two filter slots carry their state from frame to frame, so each call
 * meets whatever the earlier ones left behind.
 */
using Engine.Application;
using Engine.Assets;
using Engine.Audio;
using Engine.Hosting;
using Engine.Scene;

namespace Engine.Tests.Audio;

/// <summary>Random emitter, filter and mixer calls at changing frame lengths, judged by the rendered samples.</summary>
public sealed class RandomSoundTests : IDisposable
{
    // The tone's own largest step is 0.003. Pitch, echoes and resonance multiply that; a click is a step of up to 0.5.
    private const float ToneHz = 50, ClickThreshold = 0.025f;

    /// <summary>
    /// Low and High act only in Master/Effect, which Track1 reaches through a send that starts at
    /// -80.
    /// </summary>
    private const string MixerText = """
        { "parameters": { "Master": 0, "Low": 22000, "High": 10, "Track1": 0, "Track2": 0, "Send": -80 },
          "groups": [ { "path": "Master", "volume": "Master" }, { "path": "Master/Effect", "effects": [ { "lowPass": "Low" }, { "highPass": "High" } ] },
            { "path": "Master/Track1", "volume": "Track1", "sends": [ { "to": "Master/Effect", "volume": "Send" } ] },
            { "path": "Master/Track2", "volume": "Track2" } ] }
        """;

    /// <summary>
    /// At 48000 samples a second these run from 24 to 2400 samples, so changes fall both closer
    /// together and further apart than a short fade. The repeated 0.002 is drawn twice as often.
    /// </summary>
    private static readonly float[] Frames = [0.0005f, 0.002f, 0.002f, 0.007f, 0.016f, 0.05f];

    private static readonly Type[] Filters =
        [typeof(EchoFilter), typeof(ChorusFilter), typeof(ReverbFilter), typeof(DistortionFilter), typeof(LowPassFilter), typeof(HighPassFilter)];

    /// <summary>
    /// Rises from 0 to 1 with no slope at either end. Its steepest slope is 1.5, so a fade of 240
    /// frames moves a level of 0.5 by at most 0.5 * 1.5 / 240 = 0.003 per frame, well below the
    /// threshold.
    /// </summary>
    private static readonly Func<float, float> smooth = static progress => progress * progress * (3 - 2 * progress);

    private readonly HeadlessHost host = new();
    private readonly Mixer mixer;
    private readonly AudioEmitter emitter;
    private readonly SoundClip[] clips;
    private readonly List<MixerGroup?> outputs;
    /// <summary>
    /// Two slots keep at most two filters alive at once; both may hold the same kind.
    /// </summary>
    private readonly Component?[] filters = new Component?[2];
    private Random random = new(0);

    public RandomSoundTests()
    {
        mixer = Bundle.Open(Assets.Content.Write(Folders.Temporary, "mixer.bundle", ("main.mixer", MixerText)))!.Load<Mixer>("main.mixer")!;
        outputs = [.. mixer.FindGroups("Master")];
        clips = [AudioTests.Sine(1, ToneHz), AudioTests.Sine(1, ToneHz, 44100)];
        emitter = new SceneObject("sound").Add<AudioEmitter>();
        emitter.Clip = clips[0];
        emitter.Output = outputs[^1];
        emitter.Loop = true;
        emitter.SceneObject.Add<IdleListener>();
    }

    public void Dispose() => host.Dispose();

    [Theory, MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Random_calls_make_no_click_and_everything_goes_quiet_after_a_stop(int seed)
    {
        random = new Random(seed);
        // Null plays the sound outside the mixer. Only this test adds it, because such a sound
        // would not pass through the muted master of the other one.
        outputs.Add(null);
        float previous = 0;
        for (int frame = 0; frame < 3000; frame++)
        {
            foreach (float sample in StepWithCalls())
            {
                // The negated comparison also fails on NaN, which a plain >= would let through.
                if (!(Math.Abs(sample - previous) < ClickThreshold))
                    Assert.Fail($"Frame {frame} has a step of {sample - previous}.");
                previous = sample;
            }
        }

        // The random calls may have left the object inactive, so it is activated before a last
        // sound is started and stopped.
        emitter.SceneObject.Active = true;
        emitter.Play();
        host.Step(0.1f);
        emitter.Stop();
        // Five seconds give echoes and reverb time to die away before the renderer is asked
        // whether it has nothing left to do.
        host.Step(0.1f, 50);
        Assert.True(Module<AudioState>.Current.Renderer.TrySkip(1), "A voice or a group is still being rendered.");
    }

    [Theory, MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Random_calls_never_get_past_a_muted_master(int seed)
    {
        random = new Random(seed);
        // Call never sets Master, so the mute holds for the whole run.
        mixer.Set("Master", -80);
        for (int frame = 0; frame < 1500; frame++)
            Assert.DoesNotContain(StepWithCalls(), sample => sample != 0);
    }

    /// <summary>
    /// A value listed twice is drawn twice as often: Any(0, 0.3f, 1, 1) gives 1 half of the time. A
    /// ready list such as outputs is passed as it is.
    /// </summary>
    private T Any<T>(params IReadOnlyList<T> values) => values[random.Next(values.Count)];

    /// <summary>Returns the left channel of the frame.</summary>
    private float[] StepWithCalls()
    {
        for (int i = random.Next(3); i > 0; i--)
            Call();
        host.Step(Any(Frames));
        // The samples are interleaved in stereo, so the even indices are the left channel.
        return [.. host.Sound.Where((_, i) => i % 2 == 0)];
    }

    private void Call()
    {
        // Drawn even when the case needs no slot. Adding, removing or reordering draws changes
        // what every seed plays.
        int slot = random.Next(filters.Length);
        // Numbers without a case, and cases whose guard is false, make no call.
        switch (random.Next(28))
        {
            case 0 or 1 when emitter.SceneObject.Active: emitter.Play(); break;
            case 2 when emitter.SceneObject.Active: emitter.PlayAfter(random.NextSingle() * 0.02f); break;
            case 3: emitter.Stop(); break;
            case 4: emitter.Pause(); break;
            case 5: emitter.Resume(); break;
            case 6 when emitter.Loop: emitter.Time = random.NextSingle(); break;
            // The end may lie in the past, at this moment, or inside or beyond the next frame.
            case 7: emitter.EndAt(AudioOutput.Clock + Any(-1, 0, 0.002, 0.006, 0.05)); break;
            // Playing backwards is tried only while looping; otherwise that choice becomes 1.
            case 8: emitter.Pitch = Any(1, 1, 0, emitter.Loop ? -1 : 1, 0.5f, 1.5f); break;
            case 9: emitter.Volume = Any(0, 0.3f, 1, 1); break;
            case 10: emitter.Pan = Any(-1, 0, 0, 1); break;
            case 11 or 12: emitter.Output = Any(outputs); break;
            case 13: emitter.Clip = Any(clips); break;
            case 14: emitter.SceneObject.Active = random.Next(4) > 0; break;
            case 15: emitter.BypassEffects = random.Next(4) == 0; break;
            case 16: mixer.Set(Any("Track1", "Track2", "Send"), Any(-80, -6, 0)); break;
            case 17: mixer.Set("Low", Any(22000, 21000, 300)); break;
            case 18: mixer.Set("High", Any(10, 20, 2000)); break;
            case 19 when filters[slot] != null: filters[slot]!.Enabled = random.Next(4) > 0; break;
            case 20 or 21: SetUp(filters[slot]); break;
            case 23 when emitter.SceneObject.Active: PlayAnyRange(); break;
            case 24: emitter.Range = emitter.Range with { FadeOut = Any(Fade(240), Fade(5000)) }; break;
            case 22:
                // The slot is empty until its first filter is added, so Destroy must accept null.
                EngineObject.Destroy(filters[slot]);
                SetUp(filters[slot] = emitter.SceneObject.Add(Any(Filters)));
                break;
        }
    }

    /// <summary>Plays the whole clip in a loop, or a part that begins and ends within a wave.</summary>
    private void PlayAnyRange()
    {
        emitter.Stop();
        emitter.Loop = random.Next(3) == 0;
        // Earlier calls may have left the pitch at 0 or -1.
        emitter.Pitch = 1;
        // One wave lasts 960 frames at 48000 Hz, so a start at frame 240 meets the crest at 0.5.
        // Only the fades keep such a start or end from being a click.
        emitter.Range = emitter.Loop ? default : new(random.Next(20_000), random.Next(20_000))
        {
            Repeats = random.Next(2) == 0,
            FirstFadeIn = Any(default, Fade(1000)),
            FadeIn = Any(Fade(240), Fade(3000)),
            FadeOut = Any(Fade(240), Fade(5000)),
        };
        emitter.Play();
    }

    private static RangeFade Fade(int frames) => new(frames, smooth);

    /// <summary>
    /// Draws settings that include the neutral ones, such as no wet signal or a cutoff at the edge
    /// of hearing, so filters also move into and out of having no effect. An empty slot matches no
    /// case.
    /// </summary>
    private void SetUp(Component? filter)
    {
        switch (filter)
        {
            case EchoFilter echo:
                echo.Delay = Any(7, 31);
                echo.DecayRatio = Any(0, 0.3f);
                echo.DryMix = Any(0.2f, 1);
                echo.WetMix = Any(0, 0.5f);
                break;
            case ChorusFilter chorus:
                chorus.Delay = Any(7, 21);
                chorus.Depth = Any(0, 0.3f);
                chorus.Rate = Any(1, 3);
                chorus.DryMix = Any(0.2f, 1);
                chorus.WetMix1 = Any(0, 0.5f);
                break;
            case ReverbFilter reverb:
                reverb.Preset = Any(ReverbPreset.Off, ReverbPreset.Room, ReverbPreset.Hall);
                break;
            case DistortionFilter distortion:
                distortion.Level = Any(0, 0.3f);
                break;
            case LowPassFilter lowPass:
                (lowPass.Cutoff, lowPass.Resonance) = (Any(22000, 300, 40), Any(1, 2));
                break;
            case HighPassFilter highPass:
                (highPass.Cutoff, highPass.Resonance) = (Any(10, 60, 2000), Any(1, 2));
                break;
        }
    }

    /// <summary>
    /// Leaves the block as it is, so the sound takes the path through a sample listener without
    /// being changed by it.
    /// </summary>
    private sealed class IdleListener : StageBehaviour, ISampleListener
    {
        public void ReadSamples(float[] block, int channels) { }
    }
}
