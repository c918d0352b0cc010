using System.Runtime.CompilerServices;
using Engine.Application;

namespace Engine.Audio;

/// <summary>Mixes all voices into the output samples. Only one thread may render at a time; rendering takes no locks and doesn't allocate.</summary>
internal sealed class SoundRenderer
{
    public const int SampleRate = 48000;

    /// <summary>The maximum block length. New parameters take effect at the start of a block.</summary>
    public const int BlockFrames = 256;

    private const int MaxVoices = 1024;

    private static readonly float[]?[] listenerBlocks = new float[]?[BlockFrames + 1];

    private readonly Voice[] voices = new Voice[MaxVoices];
    private readonly List<MixerGraph> mixers = new(16);
    private readonly ConditionalWeakTable<ISampleListener, ISampleListener> failed = [];
    // Finished frames that only the main thread sees.
    private readonly Stack<SoundFrame> spare = [];
    private SoundFrame? ready, used;
    private int voiceCount, stamp;
    private long clock, appliedFrame;
    private bool areMixersRinging;

    /// <summary>The number of sample frames rendered so far.</summary>
    public long Clock => Volatile.Read(ref clock);

    /// <summary>The number of the last frame whose parameters are in force.</summary>
    public long AppliedFrame => Volatile.Read(ref appliedFrame);

    /// <summary>Work buffers shared by all voices: the voice's block, the resampler's source window, and a dry copy for effects.</summary>
    public float[] Scratch { get; } = new float[BlockFrames * 2];
    public float[] Window { get; } = new float[BlockFrames * 2 * 16];
    public float[] Dry { get; } = new float[BlockFrames * 2];

    /// <summary>The fade-outs that go straight to the output.</summary>
    public TailBuffer Tails { get; } = new();

    /// <summary>Preallocates an array for each block length, because sample listeners take whole arrays and the audio thread must not allocate.</summary>
    public static void PrepareListeners()
    {
        for (int i = 1; i <= BlockFrames; i++)
            listenerBlocks[i] ??= new float[i * 2];
    }

    /// <summary>A frame for the main thread to fill: the one that the audio thread hasn't picked up yet, one that it has finished, or a new one.</summary>
    public SoundFrame RentFrame()
    {
        // Taken out in any case, or the next finished frame would replace it.
        if (Interlocked.Exchange(ref used, null) is { } finished)
            spare.Push(finished);
        return Interlocked.Exchange(ref ready, null) ?? (spare.TryPop(out SoundFrame? frame) ? frame : new());
    }

    public void Publish(SoundFrame frame) => Volatile.Write(ref ready, frame);

    /// <summary>Fills the span with the next interleaved stereo samples.</summary>
    public void Render(Span<float> output)
    {
        output.Clear();
        while (output.Length > 0)
        {
            if (Interlocked.Exchange(ref ready, null) is { } frame)
            {
                Apply(frame);
                Volatile.Write(ref used, frame);
            }

            Span<float> block = output[..Math.Min(output.Length, BlockFrames * 2)];
            RenderBlock(block);
            output = output[block.Length..];
            Volatile.Write(ref clock, clock + block.Length / 2);
        }
    }

    /// <summary>Advances the clock without rendering. Returns false, and does nothing, while anything is still audible.</summary>
    public bool TrySkip(int frames)
    {
        if (voiceCount > 0 || areMixersRinging || !Tails.IsEmpty)
            return false;
        Volatile.Write(ref clock, clock + frames);
        if (ready is { } frame)
            Volatile.Write(ref appliedFrame, frame.Number);
        return true;
    }

    public void InvokeListeners(ISampleListener[] listeners, Span<float> block)
    {
        if (listenerBlocks[block.Length / 2] is not { } buffer)
            return;
        block.CopyTo(buffer);
        foreach (ISampleListener listener in listeners)
        {
            try
            {
                listener.ReadSamples(buffer, 2);
            }
            catch (Exception e)
            {
                // Log only once: the listener would throw again for every block.
                if (failed.TryAdd(listener, listener))
                    Log.Exception(e, listener);
            }
        }

        buffer.CopyTo(block);
    }

    private void Apply(SoundFrame frame)
    {
        stamp++;
        Span<EffectParameters> effects = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(frame.Effects);
        foreach (ref readonly var entry in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(frame.Voices))
        {
            Voice voice = entry.Voice;
            if (voice.Stamp == 0)
            {
                if (voiceCount == MaxVoices)
                    continue;
                voices[voiceCount++] = voice;
            }

            voice.Stamp = stamp;
            voice.Apply(entry.Parameters, effects.Slice(entry.Parameters.FirstEffect, entry.Parameters.EffectCount), this);
        }

        for (int i = 0; i < voiceCount; i++)
        {
            if (voices[i].Stamp != stamp && voices[i].Stamp > 0)
            {
                voices[i].FadeOut(this);
                voices[i].Stamp = -1;
            }
        }

        Volatile.Write(ref appliedFrame, frame.Number);
        mixers.Clear();
        foreach (var (graph, values) in frame.Mixers)
        {
            graph.SetValues(values);
            mixers.Add(graph);
        }
    }

    private void RenderBlock(Span<float> block)
    {
        int kept = 0;
        for (int i = 0; i < voiceCount; i++)
        {
            Voice voice = voices[i];
            voice.Render(block, clock, this);
            if (voice.Stamp < 0 && voice.IsQuiet)
                voice.Stamp = 0;
            else
                voices[kept++] = voice;
        }

        Array.Clear(voices, kept, voiceCount - kept);
        voiceCount = kept;
        areMixersRinging = false;
        foreach (MixerGraph graph in mixers)
            areMixersRinging |= graph.Render(block, this);
        Tails.MixInto(block);
    }
}
