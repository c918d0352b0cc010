using NAudio.Effects;
using NAudio.Wave;

namespace Engine.Audio;

/// <summary>Reverberation from a feedback delay network.</summary>
internal sealed class ReverbEffect : SoundEffect
{
    private readonly FdnReverbEffect room = new() { Mix = 1 };
    private readonly float[] wetBlock = new float[SoundRenderer.BlockFrames * 2];
    private ReverbSettings applied;

    public ReverbEffect() => room.Configure(WaveFormat.CreateIeeeFloatWaveFormat(SoundRenderer.SampleRate, 2));

    // The longest pre-delay plus the network's own delay lines.
    protected override int LatencyFrames => SoundRenderer.SampleRate / 4;

    protected override void Process(Span<float> block, in EffectSettings settings)
    {
        if (settings.Reverb != applied)
        {
            applied = settings.Reverb;
            room.DecaySeconds = Limit(applied.DecaySeconds, 0.1f, 20);
            room.Damping = Limit(applied.Damping, 0, 1);
            room.PreDelayMs = Limit(applied.PreDelayMs, 0, 100);
            room.Width = Limit(applied.Width, 0, 1);
        }

        Span<float> wet = wetBlock.AsSpan(0, block.Length);
        block.CopyTo(wet);
        room.Process(wet);
        for (int i = 0; i < block.Length; i++)
            block[i] = block[i] * applied.Dry + wet[i] * applied.Wet;
    }

    protected override void Reset() => room.Reset();

    private static float Limit(float value, float min, float max) => float.IsNaN(value) ? min : Math.Clamp(value, min, max);
}
