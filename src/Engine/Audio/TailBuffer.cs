namespace Engine.Audio;

/// <summary>Holds the fade-outs of sounds that were cut off. They are rendered ahead, and mixed into the next blocks.</summary>
internal sealed class TailBuffer
{
    private readonly float[] samples = new float[SoundRenderer.BlockFrames * 2];
    private int length;

    public bool IsEmpty => length == 0;

    /// <summary>Adds at most one block, which starts playing with the next <see cref="MixInto"/>.</summary>
    public void Add(ReadOnlySpan<float> tail, float gain = 1)
    {
        if (gain == 0)
            return;
        Samples.Add(tail, samples, gain);
        length = Math.Max(length, tail.Length);
    }

    public void MixInto(Span<float> block)
    {
        int count = Math.Min(length, block.Length);
        Samples.Add(samples.AsSpan(0, count), block);
        length -= count;
        samples.AsSpan(count, length).CopyTo(samples);
        samples.AsSpan(length, count).Clear();
    }
}
