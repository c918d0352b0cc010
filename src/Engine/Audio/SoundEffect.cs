namespace Engine.Audio;

/// <summary>The audio thread's side of a filter, for one voice or mixer group. It fades in and out over 5 ms.</summary>
internal abstract class SoundEffect
{
    private EffectSettings settings;
    private Ramp input, output;
    private int silentFrames;
    private bool hasState;

    /// <summary>True while the effect can still produce sound after its input has ended.</summary>
    public bool IsRinging => hasState;

    /// <summary>True once the effect is switched off and has faded out.</summary>
    public bool IsFadedOut => output.IsSilent;

    /// <summary>The longest time, in sample frames, that a signal can stay inside the effect without reaching its output.</summary>
    protected virtual int LatencyFrames => Ramp.Frames;

    /// <param name="wasSilent">Nothing was audible before this block, so switching needs no fade.</param>
    public void Run(Span<float> block, in EffectParameters parameters, bool wasSilent, SoundRenderer renderer)
    {
        // An effect that is switched off fades out with its last settings.
        if (parameters.IsOn)
            settings = parameters.Settings;
        else
            output.SetTarget(default, atOnce: wasSilent);
        if (IsFadedOut)
        {
            input = default;
            DropState();
        }

        // Fading the input in, not the output, keeps the abrupt onset out of delay lines.
        if (parameters.IsOn)
            output.SetTarget(Vector4.One, atOnce: wasSilent || IsFadedOut);
        else if (IsFadedOut)
            return;

        input.SetTarget(Vector4.One, atOnce: wasSilent);
        bool hasInput = !Samples.IsSilent(block);
        bool isFullyOn = input.Current.X == 1 && output.Current.X == 1 && parameters.IsOn;

        // During a long silence, processing would clear the delay lines again in every block.
        if (isFullyOn && !hasInput && !hasState)
            return;
        if (isFullyOn)
            Process(block, settings);
        else
            ProcessFading(block, renderer.Dry.AsSpan(0, block.Length));

        hasState = true;
        silentFrames = hasInput || !Samples.IsSilent(block) ? 0 : silentFrames + block.Length / 2;
        // NaN would otherwise stay in a feedback path forever.
        if (Samples.ClearIfNotFinite(block) || silentFrames > LatencyFrames)
            DropState();
    }

    /// <summary>Discards the effect's remaining tail.</summary>
    public void DropState()
    {
        if (hasState)
            Reset();
        hasState = false;
    }

    /// <summary>Returns the effect to its first state, for another owner.</summary>
    public void Recycle()
    {
        DropState();
        (settings, input, output, silentFrames) = (default, default, default, 0);
    }

    protected abstract void Process(Span<float> block, in EffectSettings settings);

    /// <summary>Forgets all earlier input.</summary>
    protected virtual void Reset() { }

    private void ProcessFading(Span<float> block, Span<float> dry)
    {
        block.CopyTo(dry);
        Ramp sameInput = input;
        Samples.Scale(block, ref input);
        Process(block, settings);
        for (int i = 0; i < block.Length; i += 2)
        {
            float wetGain = output.Next().X, dryGain = 1 - sameInput.Next().X * wetGain;
            block[i] = dry[i] * dryGain + block[i] * wetGain;
            block[i + 1] = dry[i + 1] * dryGain + block[i + 1] * wetGain;
        }
    }
}
