namespace Engine.Audio;

/// <summary>Adds three taps of a delay line whose delays are modulated by a sine.</summary>
internal sealed class ChorusEffect : SoundEffect
{
    private const int Frames = 1 << 14;

    private readonly float[] line = new float[Frames * 2];
    private int place;
    private float phase;

    protected override int LatencyFrames => Frames;

    protected override void Reset()
    {
        Array.Clear(line);
        phase = 0;
    }

    protected override void Process(Span<float> block, in EffectSettings settings)
    {
        ChorusSettings chorus = settings.Chorus;
        float delay = Math.Clamp(chorus.DelayMs * SoundRenderer.SampleRate / 1000, 1, Frames / 2 - 2), depth = Math.Clamp(chorus.Depth, 0, 1);
        for (int i = 0; i < block.Length; i += 2)
        {
            line[place * 2] = block[i];
            line[place * 2 + 1] = block[i + 1];
            phase = (phase + chorus.RateHz / SoundRenderer.SampleRate) % 1;
            float left = block[i] * chorus.Dry, right = block[i + 1] * chorus.Dry;
            Add(0, chorus.Wet1, ref left, ref right);
            Add(0.25f, chorus.Wet2, ref left, ref right);
            Add(0.5f, chorus.Wet3, ref left, ref right);
            (block[i], block[i + 1]) = (left, right);
            place = (place + 1) & (Frames - 1);
        }

        void Add(float shift, float share, ref float left, ref float right)
        {
            if (share == 0)
                return;
            float back = delay * (1 + depth * MathF.Sin((phase + shift) * MathF.Tau)), t = back - MathF.Floor(back);
            int near = (place - (int)back) & (Frames - 1), far = (near - 1) & (Frames - 1);
            left += share * (line[near * 2] * (1 - t) + line[far * 2] * t);
            right += share * (line[near * 2 + 1] * (1 - t) + line[far * 2 + 1] * t);
        }
    }
}
