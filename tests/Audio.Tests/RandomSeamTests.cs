namespace Audio.Tests;

/// <summary>Random plays of clips that end loud, judged by the rendered samples.</summary>
public sealed class RandomSeamTests() : AudioTest(tracks: 12)
{
    private const int Hum = 50, Plays = 60;

    // The hum's own largest step is 0.003, at the highest pitch 0.007. Fades add to that, and several hums may overlap.
    private const float ClickThreshold = 0.04f;

    private static readonly float[] Times = [0, 0, 0.004f, 0.02f, 0.1f, 0.3f];
    private static readonly float[] FrameTimes = [1 / 30f, 1 / 60f, 1 / 60f, 1 / 144f];

    private readonly List<string> calls = [];
    private Random random = new(0);
    private float previous;

    private float Time => Any(Times);

    [Theory, MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void No_play_and_no_call_makes_a_click(int seed)
    {
        random = new Random(seed);
        for (int i = 0; i < Plays; i++)
        {
            calls.Clear();
            IAudioPlayer play = PlayAny("hum" + i);
            float frame = Any(FrameTimes);
            for (float time = random.NextSingle(); time > 0; time -= frame)
            {
                if (play.IsActive && random.Next(10) == 0)
                    Command(play);
                Step(frame);
            }

            if (play.IsActive)
                play.Stop(Time);
            Step(frame);
        }
    }

    [Theory, MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Nothing_is_heard_while_the_master_volume_is_zero(int seed)
    {
        random = new Random(seed);
        NuvoAudio.SetVolume(0f);
        for (int i = 0; i < Plays; i++)
        {
            IAudioPlayer play = PlayAny("hum" + i);
            Rig.Host.Step(Any(FrameTimes), random.Next(5));
            if (play.IsActive)
                Command(play);
            Rig.Host.Step(Any(FrameTimes));
            Assert.DoesNotContain(Rig.Host.Sound, static sample => sample != 0);
        }

        Assert.All(TakeLog(), text => Assert.StartsWith("You have reached the limit of NuvoAudio tracks count", text));
    }

    private T Any<T>(params T[] values) => values[random.Next(values.Length)];

    private void Step(float frame)
    {
        Rig.Host.Step(frame);
        float[] sound = Rig.Host.Sound;
        for (int i = 0; i < sound.Length; i += 2)
        {
            if (!(Math.Abs(sound[i] - previous) < ClickThreshold))
                Assert.Fail($"After {string.Join(", ", calls)} there is a step of {sound[i] - previous}.");
            previous = sound[i];
        }
    }

    private IAudioPlayer PlayAny(string id)
    {
        NuvoAudioClip[] clips = [.. Enumerable.Range(0, 3).Select(_ => Tone(Hum, 0.04f + random.NextSingle() * 0.4f, Time, Time))];
        foreach (NuvoAudioClip clip in clips)
        {
            clip.StartPosition = Any(0, 0, 0.005f);
            clip.EndPosition = Any(0, 0, 0.015f);
            clip.Delay = Any(0, 0, 0, 0.03f);
        }

        AudioEntity entity = Add(id, clips);
        entity.MulticlipsPlayMode = Any(MulticlipsPlayMode.Single, MulticlipsPlayMode.Sequence, MulticlipsPlayMode.Chained);
        entity.Loop = random.Next(3) == 0;
        entity.SeamlessLoop = random.Next(2) == 0;
        entity.TransitionTime = Time;
        entity.Pitch = Any(0.5f, 1, 1, 1.3f, 2);
        calls.Add($"{entity.PlayMode} (loop {entity.Loop}, seamless {entity.SeamlessLoop} {entity.TransitionTime}, pitch {entity.Pitch}, "
            + string.Join("; ", clips.Select(static clip =>
                $"{clip.AudioClip!.Length} s +{clip.StartPosition} -{clip.EndPosition}, fades {clip.FadeIn}/{clip.FadeOut}, delay {clip.Delay}")) + ")");
        return Play(id);
    }

    private void Command(IAudioPlayer play)
    {
        float fade = Time, value = Any(0.5f, 1, 2);
        int call = random.Next(8);
        calls.Add($"{call} ({value}, {fade})");
        switch (call)
        {
            case 0: play.Pause(fade); break;
            case 1 or 2: play.UnPause(fade); break;
            case 3: play.SetVolume(value / 2, fade); break;
            case 4: play.SetPitch(value, fade); break;
            case 5: play.SetScheduledEndTime(AudioOutput.Clock + fade); break;
            case 6: play.SetDelay(fade); break;
            default: play.Stop(fade); break;
        }
    }
}
