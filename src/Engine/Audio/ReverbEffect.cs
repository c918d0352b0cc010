using NAudio.Effects;
using NAudio.Wave;

namespace Engine.Audio;

/// <summary>Puts into a room. Settings: the gains of sound and room, the seconds that it rings, how much high tones are damped, the delay in ms, how spread out it is.</summary>
internal sealed class ReverbEffect : SoundEffect
{
    private const float Quiet = 1e-4f;

    private readonly FdnReverbEffect room = new() { Mix = 1 };
    private readonly float[] wet = new float[512];
    private EffectSettings known;
    private bool rings;

    public ReverbEffect() => room.Configure(WaveFormat.CreateIeeeFloatWaveFormat(SoundRenderer.SampleRate, 2));

    public override bool Rings => rings;

    public override void Process(Span<float> block, in EffectSettings settings)
    {
        if (settings != known)
        {
            known = settings;
            room.DecaySeconds = Math.Clamp(settings.C, 0.1f, 20);
            room.Damping = Math.Clamp(settings.D, 0, 1);
            room.PreDelayMs = Math.Clamp(settings.E, 0, 100);
            room.Width = Math.Clamp(settings.F, 0, 1);
        }

        Span<float> echo = wet.AsSpan(0, block.Length);
        block.CopyTo(echo);
        room.Process(echo);
        rings = false;
        for (int i = 0; i < block.Length; i++)
        {
            rings |= Math.Abs(echo[i]) > Quiet;
            block[i] = block[i] * settings.A + echo[i] * settings.B;
        }
    }
}
