using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Engine.Audio;

/// <summary>A polyphase table for resampling with a Kaiser-windowed sinc. Images and aliases stay about 70 dB down.</summary>
internal sealed class SincKernel
{
    private const int BaseTaps = 24, Phases = 128;
    private const double KaiserBeta = 7;

    private static readonly SincKernel?[] kernels = new SincKernel?[5];

    // One row per phase, and one more to interpolate towards. Each weight is stored twice, for left and right.
    private readonly Vector256<float>[] table;

    /// <param name="decimation">Lowers the cutoff by this factor, for sounds with a multiple of the output's sample rate.</param>
    private SincKernel(int decimation)
    {
        Taps = BaseTaps * decimation;
        table = new Vector256<float>[(Phases + 1) * RowLength];
        Span<float> weights = MemoryMarshal.Cast<Vector256<float>, float>(table.AsSpan());
        for (int phase = 0; phase <= Phases; phase++)
        {
            for (int tap = 0; tap < Taps; tap++)
            {
                double x = tap - Before - (double)phase / Phases, angle = Math.PI * x / decimation, edge = 2 * x / Taps;
                double window = BesselI0(KaiserBeta * Math.Sqrt(Math.Max(0, 1 - edge * edge))) / BesselI0(KaiserBeta);
                weights.Slice((phase * Taps + tap) * 2, 2).Fill((float)((x == 0 ? 1 : Math.Sin(angle) / angle) * window / decimation));
            }
        }
    }

    /// <summary>The number of source frames that go into one output frame.</summary>
    public int Taps { get; }

    /// <summary>The number of taps before the frame at the playback position.</summary>
    public int Before => Taps / 2 - 1;

    private int RowLength => Taps * 2 / Vector256<float>.Count;

    public static SincKernel For(int frequency)
    {
        int decimation = Math.Clamp((int)Math.Round((double)frequency / SoundRenderer.SampleRate), 1, kernels.Length - 1);
        return kernels[decimation] ??= new(decimation);
    }

    /// <summary>The stereo frame that lies <paramref name="fraction"/> after frame <see cref="Before"/> of <paramref name="frames"/>.</summary>
    public Vector2 Interpolate(ReadOnlySpan<float> frames, float fraction)
    {
        float position = fraction * Phases;
        int phase = Math.Min((int)position, Phases - 1), length = RowLength;
        ReadOnlySpan<Vector256<float>> source = MemoryMarshal.Cast<float, Vector256<float>>(frames)[..length];
        ReadOnlySpan<Vector256<float>> near = table.AsSpan(phase * length, length), far = table.AsSpan((phase + 1) * length, length);
        Vector256<float> nearSum = default, farSum = default;
        for (int i = 0; i < source.Length; i++)
        {
            nearSum = Vector256.MultiplyAddEstimate(source[i], near[i], nearSum);
            farSum = Vector256.MultiplyAddEstimate(source[i], far[i], farSum);
        }

        Vector256<float> sum = nearSum + (farSum - nearSum) * (position - phase);
        Vector128<float> half = sum.GetLower() + sum.GetUpper();
        return new(half[0] + half[2], half[1] + half[3]);
    }

    private static double BesselI0(double x)
    {
        double sum = 1, term = 1;
        for (int k = 1; k < 20; k++)
        {
            term *= x * x / (4 * k * k);
            sum += term;
        }

        return sum;
    }
}
