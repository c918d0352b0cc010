namespace Engine.Audio;

/// <summary>Adds three wavering voices. Settings: the dry share, those of the voices, the delay in ms, the rate in Hz, the depth.</summary>
internal sealed class ChorusEffect : SoundEffect
{
    private const int Frames = 1 << 14;

    private readonly float[] line = new float[Frames * 2];
    private int place;
    private float phase;

    public override void Process(Span<float> block, in EffectSettings settings)
    {
        float delay = Math.Clamp(settings.E * SoundRenderer.SampleRate / 1000, 1, Frames / 2 - 2), depth = Math.Clamp(settings.G, 0, 1);
        for (int i = 0; i < block.Length; i += 2)
        {
            line[place * 2] = block[i];
            line[place * 2 + 1] = block[i + 1];
            phase = (phase + settings.F / SoundRenderer.SampleRate) % 1;
            float left = block[i] * settings.A, right = block[i + 1] * settings.A;
            Add(0, settings.B, ref left, ref right);
            Add(0.25f, settings.C, ref left, ref right);
            Add(0.5f, settings.D, ref left, ref right);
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
