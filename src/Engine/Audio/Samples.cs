using System.Runtime.Intrinsics;

namespace Engine.Audio;

/// <summary>Operations on blocks of interleaved stereo samples.</summary>
internal static class Samples
{
    // -100 dB.
    private const float SilenceThreshold = 1e-5f;

    public static bool IsSilent(ReadOnlySpan<float> block) => !Exceeds(block, SilenceThreshold);

    /// <summary>Silences a block that holds NaN or an infinity, and returns whether it did.</summary>
    public static bool ClearIfNotFinite(Span<float> block)
    {
        if (!Exceeds(block, float.MaxValue))
            return false;
        block.Clear();
        return true;
    }

    /// <summary>Multiplies both channels by the ramp's first gain.</summary>
    public static void Scale(Span<float> block, ref Ramp gain)
    {
        for (int i = 0; i < block.Length && !gain.IsUnity; i += 2)
        {
            float factor = gain.Next().X;
            block[i] *= factor;
            block[i + 1] *= factor;
        }
    }

    /// <summary>Applies the ramp as a 2×2 matrix: left to left, left to right, right to left, right to right.</summary>
    public static void Pan(Span<float> block, ref Ramp gains)
    {
        int i = 0;
        if (gains.IsSettled)
        {
            Vector4 now = gains.Current;
            Vector128<float> straight = Vector128.Create(now.X, now.W, now.X, now.W), across = Vector128.Create(now.Z, now.Y, now.Z, now.Y);
            for (; i + Vector128<float>.Count <= block.Length; i += Vector128<float>.Count)
            {
                Vector128<float> frames = Vector128.Create<float>(block[i..]), swapped = Vector128.Shuffle(frames, Vector128.Create(1, 0, 3, 2));
                (frames * straight + swapped * across).CopyTo(block[i..]);
            }
        }

        for (; i < block.Length; i += 2)
        {
            Vector4 g = gains.Next();
            (block[i], block[i + 1]) = (block[i] * g.X + block[i + 1] * g.Z, block[i] * g.Y + block[i + 1] * g.W);
        }
    }

    public static void Add(ReadOnlySpan<float> block, Span<float> into, float gain = 1)
    {
        int i = 0;
        for (; i + Vector<float>.Count <= block.Length; i += Vector<float>.Count)
            (new Vector<float>(into[i..]) + new Vector<float>(block[i..]) * gain).CopyTo(into[i..]);
        for (; i < block.Length; i++)
            into[i] += block[i] * gain;
    }

    // The comparisons are negated so that NaN exceeds every limit.
    private static bool Exceeds(ReadOnlySpan<float> block, float limit)
    {
        int i = 0;
        for (; i + Vector<float>.Count <= block.Length; i += Vector<float>.Count)
        {
            if (!Vector.LessThanOrEqualAll(Vector.Abs(new Vector<float>(block[i..])), new Vector<float>(limit)))
                return true;
        }

        for (; i < block.Length; i++)
        {
            if (!(Math.Abs(block[i]) <= limit))
                return true;
        }

        return false;
    }
}
