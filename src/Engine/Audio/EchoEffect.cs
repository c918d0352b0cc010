namespace Engine.Audio;

/// <summary>Repeats. Settings: the delay in ms, the decay, the dry and the wet share.</summary>
internal sealed class EchoEffect : SoundEffect
{
    private const int LongestSeconds = 5;
    private const float Quiet = 1e-4f;

    private readonly float[] line = new float[LongestSeconds * SoundRenderer.SampleRate * 2];
    private int place, quietFor;

    // Only a whole delay without a sound means that no repetition comes.
    public override bool Rings => quietFor < line.Length;

    public override void Process(Span<float> block, in EffectSettings settings)
    {
        int delay = Math.Clamp((int)(settings.A * SoundRenderer.SampleRate / 1000), 1, line.Length / 2 - 1) * 2;
        for (int i = 0; i < block.Length; i++)
        {
            int from = place - delay;
            float late = line[from < 0 ? from + line.Length : from];
            float kept = block[i] + late * Math.Clamp(settings.B, 0, 1);
            line[place] = kept;
            place = place + 1 == line.Length ? 0 : place + 1;
            quietFor = Math.Abs(kept) > Quiet ? 0 : Math.Min(quietFor + 1, line.Length);
            block[i] = block[i] * settings.C + late * settings.D;
        }
    }
}
