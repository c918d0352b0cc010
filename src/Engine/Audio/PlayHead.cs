namespace Engine.Audio;

/// <summary>Reads a sound at any rate, resampling it for the output.</summary>
internal struct PlayHead(SoundData sound, double from, int playbackId)
{
    private Ramp onset = OnsetAt(from);

    // Fades that have begun don't change with the range.
    private RangeFade fadeIn, fadeOut;
    private double fadeInStart = from, fadeOutStart = double.MaxValue;

    public SoundData? Sound = sound;

    /// <summary>The playback position, in sample frames of the sound.</summary>
    public double Position = from;

    /// <summary>Identifies the playback that this head belongs to; see <see cref="VoiceParameters.PlaybackId"/>.</summary>
    public int PlaybackId = playbackId;

    /// <summary>How often the range has been repeated.</summary>
    public int Repetitions;
    public bool HasBegun, HasEnded;

    public readonly bool IsSounding => Sound != null && HasBegun && !HasEnded;

    /// <summary>The output frames until the end of the range, or until its start when playing backwards.</summary>
    public readonly double FramesLeft(double rate, in PlayRange range) => rate switch
    {
        > 0 => (Sound!.Frames - range.CutAtEnd - Position) / rate,
        < 0 => (Position - range.CutAtStart + 1e-9) / -rate,
        _ => double.PositiveInfinity,
    };

    /// <summary>Writes the next samples into a cleared block; false when there was nothing to write.</summary>
    public bool Render(Span<float> into, double rate, in PlayRange range, Span<float> window)
    {
        if (Sound == null || HasEnded)
            return false;
        bool isNew = !HasBegun;
        if (isNew && range.FirstFadeIn.Frames > 0)
        {
            fadeIn = range.FirstFadeIn;
            onset = OnsetAt(0);
        }

        HasBegun = true;
        if (rate == 0)
        {
            onset = OnsetAt(Position);
            return false;
        }

        // A new fade-out that begins just before the range repeats would click.
        if (Position < fadeOutStart && range.FadeOut != fadeOut && (isNew || !range.Repeats || FramesLeft(rate, range) > Ramp.Frames))
            SetFadeOut(range, Position);
        // At high rates the source frames of a whole block don't fit into the window, so the block is rendered in pieces.
        int maxFrames = (int)Math.Clamp((window.Length / 2 - Sound.Kernel.Taps - 2) / Math.Abs(rate), 1, SoundRenderer.BlockFrames);
        for (int done = 0, count; done < into.Length / 2 && !HasEnded; done += count)
        {
            count = Math.Min(maxFrames, into.Length / 2 - done);
            // After a fade-out, the next repetition has a fade-in of its own, so the piece must end with the range.
            if (fadeOut.Frames > 0 && FramesLeft(rate, range) is > 0 and var left && left < count)
                count = (int)Math.Ceiling(left);
            RenderPiece(into.Slice(done * 2, count * 2), rate, range, window);
        }

        Samples.Scale(into, ref onset);
        return true;
    }

    // A start in the middle of a waveform would click.
    private static Ramp OnsetAt(double position) => Ramp.Between(position > 0 ? default : Vector4.One, Vector4.One);

    private void SetFadeOut(in PlayRange range, double earliest)
    {
        fadeOut = range.FadeOut;
        fadeOutStart = fadeOut.Frames > 0 ? Math.Max(Sound!.Frames - range.CutAtEnd - fadeOut.Frames, earliest) : double.MaxValue;
    }

    private void RenderPiece(Span<float> into, double rate, in PlayRange range, Span<float> window)
    {
        int start = range.CutAtStart, end = Sound!.Frames - range.CutAtEnd, count = into.Length / 2;
        bool repeats = range.Repeats && start < end;
        if (!repeats && FramesLeft(rate, range) is var left && left <= count)
        {
            count = Math.Max(0, (int)Math.Ceiling(left));
            HasEnded = true;
        }

        double last = Position + rate * Math.Max(0, count - 1);
        SincKernel kernel = Sound.Kernel;
        int lowest = (int)Math.Floor(Math.Min(Position, last)), first = lowest - kernel.Before;
        int needed = (int)Math.Floor(Math.Max(Position, last)) - lowest + kernel.Taps + 1;
        Span<float> samples = window[..(needed * 2)];
        if (repeats && fadeOut.Frames <= 0)
            ReadRepeated(Sound, first, start, end, isFirstPass: Repetitions == 0 && rate > 0, samples);
        else
            Sound.ReadStereo(first, samples);
        if (rate == 1 && Position == lowest)
        {
            samples.Slice(kernel.Before * 2, count * 2).CopyTo(into);
        }
        else
        {
            for (int i = 0; i < count; i++)
            {
                double at = Position + rate * i - lowest;
                int whole = (int)at;
                kernel.Interpolate(samples[(whole * 2)..], (float)(at - whole)).CopyTo(into[(i * 2)..]);
            }
        }

        Fade(into[..(count * 2)], rate, end);
        Position += rate * (into.Length / 2);
        if (HasEnded)
            Position = rate > 0 ? end : start;
        else if (repeats && (rate > 0 ? Position >= end : Position < start))
            Repeat(range, start, end);
    }

    private void Repeat(in PlayRange range, int start, int end)
    {
        double passes = Math.Floor((Position - start) / (end - start));
        Position -= passes * (end - start);
        Repetitions += (int)Math.Abs(passes);
        // Without a fade-out, a repetition continues the current fade-in.
        fadeInStart = fadeOut.Frames > 0 ? start : fadeInStart - passes * (end - start);
        if (fadeOut.Frames > 0)
            fadeIn = range.FadeIn;
        SetFadeOut(range, start);
    }

    // The gain depends on the position alone, so that a change of direction makes no step.
    private readonly void Fade(Span<float> block, double rate, int end)
    {
        double last = Position + rate * (block.Length / 2);
        bool fadesIn = fadeIn.Frames > 0 && Math.Min(Math.Abs(Position - fadeInStart), Math.Abs(last - fadeInStart)) < fadeIn.Frames;
        bool fadesOut = Math.Max(Position, last) > fadeOutStart;
        for (int i = 0; i < block.Length && (fadesIn || fadesOut); i += 2)
        {
            double at = Position + rate * (i / 2);
            float gain = fadesIn ? fadeIn.Ease((float)Math.Min(1, Math.Abs(at - fadeInStart) / fadeIn.Frames)) : 1;
            if (at > fadeOutStart)
                gain *= 1 - fadeOut.Ease((float)Math.Min(1, (at - fadeOutStart) / (end - fadeOutStart)));
            block[i] *= gain;
            block[i + 1] *= gain;
        }
    }

    /// <summary>Reads on at the start of the range wherever its end is reached.</summary>
    private static void ReadRepeated(SoundData sound, int first, int start, int end, bool isFirstPass, Span<float> into)
    {
        if (first >= end || !isFirstPass)
            first -= (int)Math.Floor((double)(first - start) / (end - start)) * (end - start);
        while (into.Length > 0)
        {
            int count = Math.Min(into.Length, (end - first) * 2);
            sound.ReadStereo(first, into[..count]);
            into = into[count..];
            first = start;
        }
    }
}
