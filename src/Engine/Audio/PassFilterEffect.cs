namespace Engine.Audio;

/// <summary>A two-pole low-pass or high-pass filter, in state-variable form because that stays smooth while the cutoff moves.</summary>
internal sealed class PassFilterEffect(bool isLowPass) : SoundEffect
{
    /// <summary>At these cutoffs the low-pass and the high-pass filter are bypassed.</summary>
    public const float MaxCutoff = 22000, MinCutoff = 10;

    // A faster sweep shifts the phase of low frequencies audibly.
    private const int GlideFrames = SoundRenderer.SampleRate / 40;

    // The integrators, left channel in X and right channel in Y.
    private Vector2 band, low;
    private float cutoff, targetCutoff, glideFactor;
    private float damping, targetDamping, dampingStep, a1, a2, a3;
    private int glideLeft;
    private Ramp wet;
    private bool isRunning;

    private float BypassCutoff => isLowPass ? MaxCutoff : MinCutoff;

    protected override void Process(Span<float> block, in EffectSettings settings)
    {
        SetTarget(settings.Pass);
        for (int i = 0; i < block.Length; i += 2)
        {
            if (wet.IsSilent)
            {
                // The state that a filter at rest would have, so that leaving the bypass makes no step.
                band = default;
                low = isLowPass ? new(block[^2], block[^1]) : default;
                return;
            }

            if (glideLeft > 0)
                Glide();
            var dry = new Vector2(block[i], block[i + 1]);
            Vector2.Lerp(dry, Filter(dry), wet.Next().X).CopyTo(block[i..]);
        }
    }

    protected override void Reset()
    {
        band = low = default;
        isRunning = false;
    }

    private void SetTarget(PassSettings settings)
    {
        float target = float.IsNaN(settings.CutoffHz) ? BypassCutoff : Math.Clamp(settings.CutoffHz, MinCutoff, MaxCutoff);
        float newDamping = MathF.Sqrt(2) / (float.IsNaN(settings.Resonance) ? 1 : Math.Clamp(settings.Resonance, 0.1f, 10));
        if (!isRunning)
        {
            cutoff = target;
            damping = newDamping;
            glideLeft = 0;
        }
        else if (target != targetCutoff || newDamping != targetDamping)
        {
            glideLeft = GlideFrames;
            glideFactor = MathF.Pow(target / cutoff, 1f / GlideFrames);
            dampingStep = (newDamping - damping) / GlideFrames;
        }

        targetCutoff = target;
        targetDamping = newDamping;
        wet.SetTarget(glideLeft == 0 && cutoff == BypassCutoff ? default : Vector4.One, atOnce: !isRunning);
        isRunning = true;
        UpdateCoefficients();
    }

    private void Glide()
    {
        cutoff = --glideLeft == 0 ? targetCutoff : cutoff * glideFactor;
        damping = glideLeft == 0 ? targetDamping : damping + dampingStep;
        if (glideLeft % 4 == 0)
            UpdateCoefficients();
    }

    private void UpdateCoefficients()
    {
        float g = MathF.Tan(MathF.PI * cutoff / SoundRenderer.SampleRate);
        a1 = 1 / (1 + g * (g + damping));
        a2 = g * a1;
        a3 = g * a2;
    }

    private Vector2 Filter(Vector2 input)
    {
        Vector2 difference = input - low, bandPass = a1 * band + a2 * difference, lowPass = low + a2 * band + a3 * difference;
        band = 2 * bandPass - band;
        low = 2 * lowPass - low;
        return isLowPass ? lowPass : input - damping * bandPass - lowPass;
    }
}
