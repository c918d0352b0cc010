namespace Engine.Audio;

/// <summary>The samples of a sound. Any thread may read them.</summary>
internal abstract class SoundData(int frames, int channels, int frequency)
{
    /// <summary>The length in samples per channel.</summary>
    public int Frames => frames;

    public int Channels => channels;

    /// <summary>The sample rate in Hz.</summary>
    public int Frequency => frequency;

    /// <summary>The resampling kernel. Created with the sound, so that the audio thread never has to build its table.</summary>
    public SincKernel Kernel { get; } = SincKernel.For(frequency);

    /// <summary>The sample at an index into the interleaved data.</summary>
    public abstract float this[int index] { get; set; }

    /// <summary>Copies frames as interleaved stereo, starting at frame <paramref name="first"/>. Frames outside the sound are silent.</summary>
    public void ReadStereo(int first, Span<float> into)
    {
        int skipped = Math.Min(into.Length / 2, Math.Max(0, -first)), count = Math.Clamp(frames - first - skipped, 0, into.Length / 2 - skipped);
        into[..(skipped * 2)].Clear();
        if (count > 0 && channels > 2)
            Downmix((first + skipped) * channels, into.Slice(skipped * 2, count * 2));
        else if (count > 0)
            CopyStereo((first + skipped) * channels, into.Slice(skipped * 2, count * 2));
        into[((skipped + Math.Max(0, count)) * 2)..].Clear();
    }

    protected abstract void CopyStereo(int index, Span<float> into);

    private void Downmix(int index, Span<float> into)
    {
        // The channels after front left and right, in WAV order: C centre, L left, R right, - the LFE channel, which is dropped.
        string layout = channels switch { 3 => "C", 4 => "LR", 5 => "CLR", 6 => "C-LR", 7 => "C-CLR", _ => "C-LRLR" };
        for (int i = 0; i < into.Length; i += 2, index += channels)
        {
            float left = this[index], right = this[index + 1];
            for (int extra = 0; extra < layout.Length; extra++)
            {
                float sample = this[index + 2 + extra] * MathF.Sqrt(0.5f);
                left += layout[extra] is 'C' or 'L' ? sample : 0;
                right += layout[extra] is 'C' or 'R' ? sample : 0;
            }

            (into[i], into[i + 1]) = (left, right);
        }
    }
}

/// <summary>32-bit float samples, so that code reads back exactly what it wrote.</summary>
internal sealed class FloatSound(int frames, int channels, int frequency) : SoundData(frames, channels, frequency)
{
    private readonly float[] samples = new float[frames * channels];

    public override float this[int index]
    {
        get => samples[index];
        set => samples[index] = value;
    }

    protected override void CopyStereo(int index, Span<float> into)
    {
        int right = Channels > 1 ? 1 : 0;
        for (int i = 0; i < into.Length; i += 2, index += Channels)
            (into[i], into[i + 1]) = (samples[index], samples[index + right]);
    }
}

/// <summary>16-bit samples for decoded files, at half the memory of floats.</summary>
internal sealed class Pcm16Sound(short[] samples, int channels, int frequency) : SoundData(samples.Length / channels, channels, frequency)
{
    private const float Unit = 1f / 32768;

    public override float this[int index]
    {
        get => samples[index] * Unit;
        set => samples[index] = Pack(value);
    }

    public static short Pack(float sample) => (short)Math.Clamp(MathF.Round(sample * 32768), short.MinValue, short.MaxValue);

    protected override void CopyStereo(int index, Span<float> into)
    {
        int i = 0, right = Channels > 1 ? 1 : 0;
        for (; Channels == 2 && i + Vector<short>.Count <= into.Length; i += Vector<short>.Count, index += Vector<short>.Count)
        {
            Vector.Widen(new Vector<short>(samples, index), out Vector<int> low, out Vector<int> high);
            (Vector.ConvertToSingle(low) * Unit).CopyTo(into[i..]);
            (Vector.ConvertToSingle(high) * Unit).CopyTo(into[(i + Vector<int>.Count)..]);
        }

        for (; i < into.Length; i += 2, index += Channels)
            (into[i], into[i + 1]) = (samples[index] * Unit, samples[index + right] * Unit);
    }
}
