namespace Engine.Audio;

/// <summary>Adds three taps of a delay line whose delays are modulated by a sine.</summary>
internal sealed class ChorusEffect : SoundEffect
{
    private const int Frames = 1 << 14;

    private readonly Vector2[] line = new Vector2[Frames];
    private CrossFade<ChorusSettings> fade;
    private int writeIndex;
    private float phase;

    protected override int LatencyFrames => Frames;

    protected override void Reset()
    {
        Array.Clear(line);
        fade = default;
        phase = 0;
    }

    protected override void Process(Span<float> block, in EffectSettings settings)
    {
        fade.SetTarget(settings.Chorus);
        for (int i = 0; i < block.Length; i += 2)
        {
            line[writeIndex] = new Vector2(block[i], block[i + 1]);
            phase = (phase + fade.To.RateHz / SoundRenderer.SampleRate) % 1;
            Vector2 result = Mix(fade.To);
            if (fade.Next() is > 0 and float oldWeight)
                result = Vector2.Lerp(result, Mix(fade.From), oldWeight);
            result.CopyTo(block[i..]);
            writeIndex = (writeIndex + 1) & (Frames - 1);
        }
    }

    private Vector2 Mix(in ChorusSettings chorus) =>
        line[writeIndex] * chorus.Dry + Tap(chorus, 0, chorus.Wet1) + Tap(chorus, 0.25f, chorus.Wet2) + Tap(chorus, 0.5f, chorus.Wet3);

    private Vector2 Tap(in ChorusSettings chorus, float phaseShift, float gain)
    {
        if (gain == 0)
            return default;
        float delay = Math.Clamp(chorus.DelayMs * SoundRenderer.SampleRate / 1000, 1, Frames / 2 - 2);
        delay *= 1 + Math.Clamp(chorus.Depth, 0, 1) * MathF.Sin((phase + phaseShift) * MathF.Tau);
        int near = (writeIndex - (int)delay) & (Frames - 1), far = (near - 1) & (Frames - 1);
        return gain * Vector2.Lerp(line[near], line[far], delay - MathF.Floor(delay));
    }
}
