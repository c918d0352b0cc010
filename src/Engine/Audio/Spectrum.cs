using NAudio.Dsp;
using Complex = NAudio.Dsp.Complex;

namespace Engine.Audio;

/// <summary>Computes the FFT magnitude spectrum of a voice's recent output. Main thread only.</summary>
internal sealed class Spectrum
{
    private static readonly Dictionary<(int, SpectrumWindow), Spectrum> cache = [];

    private readonly FftProcessor processor;
    private readonly float[] samples, weights;
    private readonly Complex[] result;
    private readonly float scale;

    private Spectrum(int bins, SpectrumWindow window)
    {
        int size = (int)BitOperations.RoundUpToPowerOf2((uint)Math.Max(2, bins * 2));
        processor = new(size, FftWindowType.None);
        (samples, result) = (new float[size], new Complex[processor.SpectrumLength]);
        weights = [.. Enumerable.Range(0, size).Select(i => Weight(window, (float)i / size))];
        // Compensates for the mirrored half of the spectrum and for the window's attenuation.
        scale = 2 * size / weights.Sum();
    }

    public static Spectrum Of(int bins, SpectrumWindow window)
    {
        if (!cache.TryGetValue((bins, window), out Spectrum? spectrum))
            cache.Add((bins, window), spectrum = new(bins, window));
        return spectrum;
    }

    public void Read(Voice voice, int channel, float[] bins)
    {
        voice.ReadHistory(samples, channel);
        for (int i = 0; i < samples.Length; i++)
            samples[i] *= weights[i];
        processor.RealForward(samples, result);
        float step = (float)(result.Length - 1) / bins.Length;
        for (int i = 0; i < bins.Length; i++)
        {
            Complex c = result[(int)(i * step)];
            bins[i] = MathF.Sqrt(c.X * c.X + c.Y * c.Y) * scale;
        }
    }

    private static float Weight(SpectrumWindow window, float t) => window switch
    {
        SpectrumWindow.Hann => 0.5f - 0.5f * MathF.Cos(t * MathF.Tau),
        SpectrumWindow.Blackman => 0.42f - 0.5f * MathF.Cos(t * MathF.Tau) + 0.08f * MathF.Cos(2 * t * MathF.Tau),
        _ => 1,
    };
}
