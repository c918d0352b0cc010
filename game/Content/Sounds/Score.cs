using System.Runtime.InteropServices;

namespace Content.Sounds;

/// <summary>A stereo recording to which notes are added. Notes are MIDI numbers (69 is 440 Hz), times are seconds.</summary>
public sealed class Score(float seconds)
{
    private const int Rate = 44100;
    private const float EndFade = 0.01f;

    private readonly float[] samples = new float[2 * (int)(seconds * Rate)];

    /// <param name="pan">From -1 on the left to 1 on the right.</param>
    public Score Add(Instrument instrument, int note, float at, float length, float volume, float pan = 0)
    {
        int first = (int)(at * Rate), count = Math.Min((int)((length + instrument.Release) * Rate), samples.Length / 2 - first);
        float[] tone = new float[count];
        foreach (var (ratio, gain, decay) in instrument.Partials)
            AddPartial(tone, 440 * Math.Pow(2, (note - 69) / 12.0) * ratio, gain * volume, decay);

        float left = Math.Min(1, 1 - pan), right = Math.Min(1, 1 + pan);
        for (int i = 0; i < count; i++)
        {
            // A note that the end of the recording cuts off still fades, or it would click.
            float release = Math.Min((length + instrument.Release - (float)i / Rate) / instrument.Release, (count - i) / (EndFade * Rate));
            float envelope = Math.Min(1, Math.Min(i / (instrument.Attack * Rate), release));
            float sample = tone[i] * envelope * envelope * (3 - 2 * envelope);
            samples[2 * (first + i)] += sample * left;
            samples[2 * (first + i) + 1] += sample * right;
        }

        return this;
    }

    /// <summary>Encodes as Ogg Vorbis. The bit-exact flags make equal scores give equal files, so an unchanged sound is not downloaded again.</summary>
    public byte[] ToOgg() => Ffmpeg.Run(
        ".ogg",
        ["-f", "f32le", "-ar", $"{Rate}", "-ac", "2", "-i", "pipe:0", "-c:a", "libvorbis", "-q:a", "4", "-fflags", "+bitexact", "-flags:a", "+bitexact"],
        MemoryMarshal.AsBytes(samples.AsSpan()));

    // A decaying sine as a two-pole recurrence, which is much faster than a sine and an exponential per sample.
    private static void AddPartial(float[] tone, double frequency, float gain, float decay)
    {
        double angle = Math.Tau * frequency / Rate, damping = Math.Exp(-decay / (double)Rate);
        double feedback = 2 * damping * Math.Cos(angle), previous = 0, current = gain * damping * Math.Sin(angle);
        for (int i = 1; i < tone.Length; i++)
        {
            tone[i] += (float)current;
            (previous, current) = (current, feedback * current - damping * damping * previous);
        }
    }
}
