using Engine.Rendering;
using Engine.Scene;

namespace Engine.Audio;

/// <summary>Collects the state of all emitters and mixers once per frame and publishes it to the audio thread.</summary>
internal sealed class AudioState
{
    // Voices beyond this limit are muted, but their positions keep advancing.
    private const int MaxAudibleVoices = 64;

    // Limits the output that is kept for a headless host to inspect.
    private const int KeptSeconds = 30;

    // Keeps voices of nearly the same loudness from taking turns.
    private const float AudibleBonus = 1.1f;

    private static readonly Comparison<(int Priority, float Loudness, int Index)> byImportance = static (a, b) =>
        a.Priority != b.Priority ? a.Priority.CompareTo(b.Priority)
        : a.Loudness != b.Loudness ? b.Loudness.CompareTo(a.Loudness)
        : a.Index.CompareTo(b.Index);

    private readonly CreationList<AudioEmitter> emitters = new();
    private readonly List<(int Priority, float Loudness, int Index)> ranks = [];

    // The output rendered without a device. Trailing silence is counted, not stored.
    private float[] output = [];
    private int outputLength, writtenLength;
    private double pendingFrames;

    public AudioState() => Effects = new EffectPool(Renderer);

    public SoundRenderer Renderer { get; } = new();

    public EffectPool Effects { get; }

    public List<Mixer> Mixers { get; } = [];

    /// <summary>Voice sources that aren't emitters, such as video players.</summary>
    public List<IVoiceSource> OtherSources { get; } = [];

    /// <summary>True when an audio device pulls the samples; otherwise <see cref="Run"/> renders each frame's share.</summary>
    public bool HasDevice { get; set; }

    /// <summary>The interleaved stereo output since <see cref="ClearOutput"/>. Empty when a device pulls the samples.</summary>
    public float[] Output
    {
        get
        {
            var samples = new float[outputLength];
            output.AsSpan(0, writtenLength).CopyTo(samples);
            return samples;
        }
    }

    public void Add(AudioEmitter emitter) => emitters.Add(emitter);

    public void Remove(AudioEmitter emitter) => emitters.Remove(emitter);

    public void ClearOutput() => outputLength = writtenLength = 0;

    public void Run(double seconds)
    {
        Transform? listenerTransform = Camera.Main is { } camera ? camera.Transform : null;
        var listener = new Listener(listenerTransform?.Position ?? default, listenerTransform?.Right ?? Vector3.UnitX);
        SoundFrame frame = Renderer.RentFrame();
        frame.Clear();
        frame.Number = Effects.NextFrame;
        frame.CopyValues(Mixers);
        for (int i = 0; i < emitters.Count; i++)
            ((IVoiceSource?)emitters[i])?.Submit(frame, listener);
        emitters.Compact();
        foreach (IVoiceSource other in OtherSources)
            other.Submit(frame, listener);
        MuteExcessVoices(frame);
        bool isSilent = frame.Voices.Count == 0;
        Renderer.Publish(frame);
        Effects.NextFrame++;
        if (!HasDevice)
            Render(seconds, isSilent);
    }

    /// <summary>Mutes the voices beyond the limit, ranked by priority and then by loudness. Ties keep the voices that were audible.</summary>
    private void MuteExcessVoices(SoundFrame frame)
    {
        ranks.Clear();
        for (int i = 0; i < frame.Voices.Count; i++)
        {
            var (voice, parameters) = frame.Voices[i];
            ranks.Add((parameters.Priority, parameters.Loudness * (voice.AudiblePlayback == parameters.PlaybackId ? AudibleBonus : 1), i));
            voice.AudiblePlayback = parameters.PlaybackId;
        }

        if (ranks.Count <= MaxAudibleVoices)
            return;
        ranks.Sort(byImportance);
        for (int i = MaxAudibleVoices; i < ranks.Count; i++)
        {
            var (voice, parameters) = frame.Voices[ranks[i].Index];
            voice.AudiblePlayback = 0;
            parameters.Gains = default;
            frame.Voices[ranks[i].Index] = (voice, parameters);
        }
    }

    private void Render(double seconds, bool isSilent)
    {
        pendingFrames += seconds * SoundRenderer.SampleRate;
        // A step that is a whole number of samples must not lose one to rounding.
        long frames = (long)(pendingFrames + 1e-3);
        pendingFrames -= frames;
        while (frames > 0)
        {
            int count = (int)Math.Min(frames, SoundRenderer.SampleRate);
            frames -= count;
            if (outputLength + count * 2 > KeptSeconds * SoundRenderer.SampleRate * 2)
                ClearOutput();
            if (isSilent && Renderer.TrySkip(count))
            {
                outputLength += count * 2;
                continue;
            }

            if (output.Length < outputLength + count * 2)
                Array.Resize(ref output, Math.Max(output.Length * 2, outputLength + count * 2));
            output.AsSpan(writtenLength, outputLength - writtenLength).Clear();
            Renderer.Render(output.AsSpan(outputLength, count * 2));
            writtenLength = outputLength += count * 2;
        }
    }
}

/// <summary>The position and the right axis of the audio listener, which is the main camera.</summary>
internal readonly record struct Listener(Vector3 Position, Vector3 Right);
