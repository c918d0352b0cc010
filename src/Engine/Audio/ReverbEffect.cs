using NAudio.Effects;
using NAudio.Wave;

namespace Engine.Audio;

/// <summary>Reverberation from a feedback delay network. Pre-delay and width are applied here, because the network changes its own with a click.</summary>
internal sealed class ReverbEffect : SoundEffect
{
    private const int MaxPreDelayMs = 100, FramesPerMs = SoundRenderer.SampleRate / 1000;

    private readonly FdnReverbEffect room = new() { Mix = 1, PreDelayMs = 0, Width = 1 };
    private readonly float[] wetBlock = new float[SoundRenderer.BlockFrames * 2];
    private readonly Vector2[] preDelayLine = new Vector2[MaxPreDelayMs * FramesPerMs + 1];
    private CrossFade<int> preDelayFrames;
    private CrossFade<Vector3> dryWetWidth;
    private CrossFade<Vector2> decayRateAndDamping;
    private Vector2 applied;
    private int writeIndex;

    public ReverbEffect() => room.Configure(WaveFormat.CreateIeeeFloatWaveFormat(SoundRenderer.SampleRate, 2));

    // The longest pre-delay plus the network's own delay lines.
    protected override int LatencyFrames => SoundRenderer.SampleRate / 4;

    protected override void Process(Span<float> block, in EffectSettings settings)
    {
        Span<float> wet = wetBlock.AsSpan(0, block.Length);
        PreDelay(block, wet, settings.Reverb);
        Reverberate(wet, settings.Reverb);
        Mix(wet, block, settings.Reverb);
    }

    protected override void Reset()
    {
        room.Reset();
        Array.Clear(preDelayLine);
        preDelayFrames = default;
        dryWetWidth = default;
        decayRateAndDamping = default;
    }

    private static float Limit(float value, float min, float max) => float.IsNaN(value) ? min : Math.Clamp(value, min, max);

    private void PreDelay(ReadOnlySpan<float> block, Span<float> into, in ReverbSettings reverb)
    {
        preDelayFrames.SetTarget((int)(Limit(reverb.PreDelayMs, 0, MaxPreDelayMs) * FramesPerMs));
        for (int i = 0; i < block.Length; i += 2)
        {
            preDelayLine[writeIndex] = new Vector2(block[i..]);
            Vector2.Lerp(Delayed(preDelayFrames.To), Delayed(preDelayFrames.From), preDelayFrames.Next()).CopyTo(into[i..]);
            writeIndex = (writeIndex + 1) % preDelayLine.Length;
        }
    }

    private Vector2 Delayed(int frames) => preDelayLine[(writeIndex + preDelayLine.Length - frames) % preDelayLine.Length];

    private void Reverberate(Span<float> block, in ReverbSettings reverb)
    {
        // Fades the decay rate instead of the decay time, because the feedback gain follows the rate smoothly.
        decayRateAndDamping.SetTarget(new Vector2(1 / Limit(reverb.DecaySeconds, 0.1f, 20), Limit(reverb.Damping, 0, 1)));
        while (!block.IsEmpty)
        {
            float oldWeight = decayRateAndDamping.Next();
            var now = Vector2.Lerp(decayRateAndDamping.To, decayRateAndDamping.From, oldWeight);
            if (now != applied)
            {
                applied = now;
                room.DecaySeconds = 1 / now.X;
                room.Damping = now.Y;
            }

            // One sample frame at a time while the parameters are fading.
            int length = oldWeight > 0 ? 2 : block.Length;
            room.Process(block[..length]);
            block = block[length..];
        }
    }

    private void Mix(ReadOnlySpan<float> wet, Span<float> block, in ReverbSettings reverb)
    {
        dryWetWidth.SetTarget(new Vector3(reverb.Dry, reverb.Wet, Limit(reverb.Width, 0, 1)));
        for (int i = 0; i < block.Length; i += 2)
        {
            var now = Vector3.Lerp(dryWetWidth.To, dryWetWidth.From, dryWetWidth.Next());
            float mid = (wet[i] + wet[i + 1]) / 2, side = (wet[i] - wet[i + 1]) / 2 * now.Z;
            block[i] = block[i] * now.X + (mid + side) * now.Y;
            block[i + 1] = block[i + 1] * now.X + (mid - side) * now.Y;
        }
    }
}
