namespace Audio.Tests;

/// <summary>One channel of rendered output. Times are in seconds from its start.</summary>
internal sealed class Recording(float[] samples)
{
    public float[] Samples => samples;

    public float Peak => samples.Max(Math.Abs);

    /// <summary>The largest difference between neighbouring samples: a click shows as a step above the tone's own.</summary>
    public float LargestStep => samples.Zip(samples.Skip(1), (a, b) => Math.Abs(b - a)).Max();

    public float FirstSound => Seconds(Array.FindIndex(samples, IsAudible));

    public float LastSound => Seconds(Array.FindLastIndex(samples, IsAudible));

    public Recording Between(float from, float to) => new(samples[Index(from)..Index(to)]);

    /// <summary>The level of one frequency, where 1 is a test tone at full volume.</summary>
    public float Level(float frequency)
    {
        Complex sum = 0;
        for (int i = 0; i < samples.Length; i++)
        {
            double hann = 1 - Math.Cos(Math.Tau * i / samples.Length);
            sum += Complex.FromPolarCoordinates(hann * samples[i], Math.Tau * frequency * i / AudioOutput.SampleRate);
        }

        return (float)(2 * sum.Magnitude / samples.Length / SoundRig.Amplitude);
    }

    /// <summary>Those of the frequencies that can be heard.</summary>
    public int[] Heard(params int[] frequencies) => [.. frequencies.Where(frequency => Level(frequency) > 0.02f)];

    /// <summary>The peak of the quietest window of 10 ms.</summary>
    public float QuietestPeak() => samples.Chunk(AudioOutput.SampleRate / 100).SkipLast(1).Min(window => window.Max(Math.Abs));

    private static bool IsAudible(float sample) => Math.Abs(sample) > 1e-4f;

    private static float Seconds(int index) => (float)index / AudioOutput.SampleRate;

    private int Index(float seconds) => Math.Min(samples.Length, (int)(seconds * AudioOutput.SampleRate));
}
