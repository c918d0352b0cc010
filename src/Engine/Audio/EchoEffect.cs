namespace Engine.Audio;

/// <summary>A delay line with feedback.</summary>
internal sealed class EchoEffect : SoundEffect
{
    private const int MaxDelayFrames = 5 * SoundRenderer.SampleRate;

    private readonly Vector2[] line = new Vector2[MaxDelayFrames];
    private CrossFade<EchoSettings> fade;
    private int writeIndex, writtenFrames;

    protected override int LatencyFrames => DelayFrames(fade.To);

    protected override void Process(Span<float> block, in EffectSettings settings)
    {
        fade.SetTarget(settings.Echo);
        for (int i = 0; i < block.Length; i += 2)
        {
            var input = new Vector2(block[i], block[i + 1]);
            Vector4 result = Echo(input, fade.To);
            if (fade.Next() is > 0 and float oldWeight)
                result = Vector4.Lerp(result, Echo(input, fade.From), oldWeight);
            block[i] = result.X;
            block[i + 1] = result.Y;
            line[writeIndex] = new Vector2(result.Z, result.W);
            writeIndex = writeIndex + 1 == line.Length ? 0 : writeIndex + 1;
        }

        writtenFrames = Math.Min(line.Length, writtenFrames + block.Length / 2);
    }

    protected override void Reset()
    {
        // Short sounds use a small part of the line, and clearing all of it takes longer than a block may.
        Array.Clear(line, 0, writtenFrames);
        writeIndex = 0;
        writtenFrames = 0;
        fade = default;
    }

    private static int DelayFrames(in EchoSettings echo) => Math.Clamp((int)(echo.DelayMs * SoundRenderer.SampleRate / 1000), 1, MaxDelayFrames - 1);

    /// <summary>The output in X and Y, the feedback into the line in Z and W.</summary>
    private Vector4 Echo(Vector2 input, in EchoSettings echo)
    {
        int readIndex = writeIndex - DelayFrames(echo);
        Vector2 delayed = line[readIndex < 0 ? readIndex + line.Length : readIndex];
        Vector2 feedback = input + delayed * Math.Clamp(echo.Decay, 0, 1);
        return new Vector4(input * echo.Dry + delayed * echo.Wet, feedback.X, feedback.Y);
    }
}
