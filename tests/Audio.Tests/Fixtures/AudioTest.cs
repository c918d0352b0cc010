namespace Audio.Tests;

/// <summary>A test with a running audio manager. It fails on any warning or error that it has not taken with <see cref="TakeLog"/>.</summary>
public abstract class AudioTest : IDisposable
{
    protected const float Frame = 0.02f;

    private readonly List<float> left = [], right = [];
    private int logTaken;

    private protected AudioTest(int tracks = 8, string registry = "{}") => Rig = new SoundRig(tracks, registry);

    protected static SoundManager Manager => SoundManager.Instance;

    private protected SoundRig Rig { get; }

    /// <summary>The left channel of all frames so far.</summary>
    private protected Recording Everything => new([.. left]);

    public void Dispose()
    {
        string[] unexpected = TakeLog();
        Rig.Dispose();
        GC.SuppressFinalize(this);
        Assert.Empty(unexpected);
    }

    protected static IAudioPlayer Play(string id) => NuvoAudio.Play(id).Result;

    protected static void Near(float expected, float actual, float tolerance = 0.02f) => Assert.InRange(actual, expected - tolerance, expected + tolerance);

    protected static NuvoAudioClip Tone(float frequency, float seconds, float fadeIn = 0, float fadeOut = 0)
    {
        NuvoAudioClip clip = SoundRig.Tone(frequency, seconds);
        clip.FadeIn = fadeIn;
        clip.FadeOut = fadeOut;
        return clip;
    }

    protected AudioEntity Add(string id, params NuvoAudioClip[] clips) => Rig.Add(id, clips);

    protected AudioEntity Add(string id, NuvoAudioType type, params NuvoAudioClip[] clips)
    {
        AudioEntity entity = Add(id, clips);
        entity.AudioType = type;
        return entity;
    }

    protected AudioEntity Add(string id, MulticlipsPlayMode mode, params NuvoAudioClip[] clips)
    {
        AudioEntity entity = Add(id, clips);
        entity.MulticlipsPlayMode = mode;
        return entity;
    }

    protected AudioEntity AddSeamless(string id, float transitionTime, params NuvoAudioClip[] clips)
    {
        AudioEntity entity = Add(id, MulticlipsPlayMode.Sequence, clips);
        entity.SeamlessLoop = true;
        entity.TransitionTime = transitionTime;
        return entity;
    }

    protected static DefaultPlaybackGroup Group(int limit, float combFilteringTime = 0)
    {
        var group = DataObject.Create<DefaultPlaybackGroup>();
        group._maxPlayableCount = limit;
        group._combFilteringTime = combFilteringTime;
        return group;
    }

    /// <summary>Steps frames and returns the left channel of what they rendered.</summary>
    private protected Recording Run(float seconds, float frame = Frame)
    {
        int first = left.Count;
        Rig.Host.Step(frame, (int)MathF.Round(seconds / frame));
        float[] stereo = Rig.Host.Sound;
        right.Clear();
        for (int i = 0; i < stereo.Length; i += 2)
        {
            left.Add(stereo[i]);
            right.Add(stereo[i + 1]);
        }

        return new([.. left[first..]]);
    }

    /// <summary>The right channel of the last <see cref="Run"/>.</summary>
    private protected Recording Right() => new([.. right]);

    /// <summary>The level of a tone once the 5 ms ramps and the filters have settled.</summary>
    protected float SettledLevel(float frequency) => Run(0.1f).Between(0.04f, 0.1f).Level(frequency);

    protected static float Parameter(string name) => Manager.AudioMixer!.TryGet(name, out float value) ? value : throw new KeyNotFoundException(name);

    /// <summary>The warnings and errors since the last call, without the rich-text title.</summary>
    protected string[] TakeLog()
    {
        LogEntry[] entries = [.. Rig.Host.Entries.Skip(logTaken)];
        logTaken += entries.Length;
        return [.. entries.Where(entry => entry.Kind != LogKind.Info).Select(entry => entry.Text.Replace(Utility.LogTitle, ""))];
    }

    protected static void AssertAllReturned()
    {
        Assert.Empty(Manager.GetCurrentAudioPlayers());
        Assert.Equal(0, Manager.LentTrackCount);
    }
}
