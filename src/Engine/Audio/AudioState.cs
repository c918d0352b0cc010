using Engine.Rendering;
using Engine.Scene;

namespace Engine.Audio;

/// <summary>Collects the state of all emitters and mixers once per frame and publishes it to the audio thread.</summary>
internal sealed class AudioState
{
    // Voices beyond this limit are muted, but their positions keep advancing.
    private const int MaxHeard = 64;

    // Limits the output that is kept for a headless host to inspect.
    private const int KeptSeconds = 30;

    private static readonly Comparison<(int Priority, float Loudness, int Index)> byWeight =
        static (a, b) => a.Priority != b.Priority ? a.Priority.CompareTo(b.Priority) : b.Loudness.CompareTo(a.Loudness);

    private readonly CreationList<AudioEmitter> emitters = new();
    private readonly List<(int Priority, float Loudness, int Index)> ranks = [];

    // The output rendered without a device. Trailing silence is counted, not stored.
    private float[] heard = [];
    private int heardLength, writtenLength;
    private double owed;

    public SoundRenderer Renderer { get; } = new();

    public List<Mixer> Mixers { get; } = [];

    /// <summary>Voice sources that aren't emitters, such as video players.</summary>
    public List<IVoiceSource> Others { get; } = [];

    /// <summary>True when an audio device pulls the samples; otherwise <see cref="Run"/> renders each frame's share.</summary>
    public bool HasDevice { get; set; }

    /// <summary>The interleaved stereo output since <see cref="ForgetHeard"/>. Empty when a device pulls the samples.</summary>
    public float[] Heard
    {
        get
        {
            var samples = new float[heardLength];
            heard.AsSpan(0, writtenLength).CopyTo(samples);
            return samples;
        }
    }

    public void Add(AudioEmitter emitter) => emitters.Add(emitter);

    public void Remove(AudioEmitter emitter) => emitters.Remove(emitter);

    public void ForgetHeard() => heardLength = writtenLength = 0;

    public void Run(double seconds)
    {
        Transform? ear = Camera.Main is { } camera ? camera.Transform : null;
        var listener = new Listener(ear?.Position ?? default, ear?.Right ?? Vector3.UnitX);
        SoundFrame frame = Renderer.RentFrame();
        frame.Clear();
        frame.CopyValues(Mixers);
        for (int i = 0; i < emitters.Count; i++)
            ((IVoiceSource?)emitters[i])?.Order(frame, listener);
        emitters.Compact();
        foreach (IVoiceSource other in Others)
            other.Order(frame, listener);
        if (frame.Voices.Count > MaxHeard)
            Silence(frame);
        bool isSilent = frame.Voices.Count == 0;
        Renderer.Publish(frame);
        if (!HasDevice)
            Render(seconds, isSilent);
    }

    /// <summary>Mutes the voices beyond the limit, ranked by priority and then by gain.</summary>
    private void Silence(SoundFrame frame)
    {
        ranks.Clear();
        for (int i = 0; i < frame.Voices.Count; i++)
        {
            VoiceOrders orders = frame.Voices[i].Orders;
            ranks.Add((orders.Priority, orders.Gains.Length(), i));
        }

        ranks.Sort(byWeight);
        for (int i = MaxHeard; i < ranks.Count; i++)
        {
            var (voice, orders) = frame.Voices[ranks[i].Index];
            orders.Gains = default;
            frame.Voices[ranks[i].Index] = (voice, orders);
        }
    }

    private void Render(double seconds, bool isSilent)
    {
        owed += seconds * SoundRenderer.SampleRate;
        // A step that is a whole number of samples must not lose one to rounding.
        long frames = (long)(owed + 1e-3);
        owed -= frames;
        while (frames > 0)
        {
            int count = (int)Math.Min(frames, SoundRenderer.SampleRate);
            frames -= count;
            if (heardLength + count * 2 > KeptSeconds * SoundRenderer.SampleRate * 2)
                ForgetHeard();
            if (isSilent && Renderer.TrySkip(count))
            {
                heardLength += count * 2;
                continue;
            }

            if (heard.Length < heardLength + count * 2)
                Array.Resize(ref heard, Math.Max(heard.Length * 2, heardLength + count * 2));
            heard.AsSpan(writtenLength, heardLength - writtenLength).Clear();
            Renderer.Render(heard.AsSpan(heardLength, count * 2));
            writtenLength = heardLength += count * 2;
        }
    }
}

/// <summary>The position and the right axis of the audio listener, which is the main camera.</summary>
internal readonly record struct Listener(Vector3 Position, Vector3 Right);
