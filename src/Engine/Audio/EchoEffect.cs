namespace Engine.Audio;

/// <summary>A delay line with feedback.</summary>
internal sealed class EchoEffect : SoundEffect
{
    private const int MaxDelayFrames = 5 * SoundRenderer.SampleRate;

    private readonly float[] line = new float[MaxDelayFrames * 2];
    private int writeIndex, delayFrames;

    protected override int LatencyFrames => delayFrames;

    protected override void Process(Span<float> block, in EffectSettings settings)
    {
        EchoSettings echo = settings.Echo;
        delayFrames = Math.Clamp((int)(echo.DelayMs * SoundRenderer.SampleRate / 1000), 1, MaxDelayFrames - 1);
        float decay = Math.Clamp(echo.Decay, 0, 1);
        for (int i = 0; i < block.Length; i++)
        {
            int readIndex = writeIndex - delayFrames * 2;
            float delayed = line[readIndex < 0 ? readIndex + line.Length : readIndex];
            line[writeIndex] = block[i] + delayed * decay;
            writeIndex = writeIndex + 1 == line.Length ? 0 : writeIndex + 1;
            block[i] = block[i] * echo.Dry + delayed * echo.Wet;
        }
    }

    protected override void Reset() => Array.Clear(line);
}
