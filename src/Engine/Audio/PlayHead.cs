namespace Engine.Audio;

/// <summary>Reads a sound at any rate, resampling it for the output.</summary>
internal struct PlayHead(SoundData sound, double from, int playbackId)
{
    private Ramp fadeIn = FadeInAt(from);

    public SoundData? Sound = sound;

    /// <summary>The playback position, in sample frames of the sound.</summary>
    public double Position = from;

    /// <summary>Identifies the playback that this head belongs to; see <see cref="VoiceParameters.PlaybackId"/>.</summary>
    public int PlaybackId = playbackId;
    public bool HasBegun, HasEnded;

    public readonly bool IsSounding => Sound != null && HasBegun && !HasEnded;

    /// <summary>Writes the next samples into a cleared block; false when there was nothing to write.</summary>
    public bool Render(Span<float> into, double rate, bool loops, Span<float> window)
    {
        if (Sound == null || HasEnded)
            return false;
        HasBegun = true;
        if (rate == 0)
        {
            fadeIn = FadeInAt(Position);
            return false;
        }
        // At high rates the source frames of a whole block don't fit into the window, so the block is rendered in pieces.
        int maxFrames = (int)Math.Clamp((window.Length / 2 - Sound.Kernel.Taps - 2) / Math.Abs(rate), 1, SoundRenderer.BlockFrames);
        for (int done = 0; done < into.Length / 2 && !HasEnded; done += maxFrames)
            RenderPiece(into.Slice(done * 2, Math.Min(maxFrames * 2, into.Length - done * 2)), rate, loops, window);
        Samples.Scale(into, ref fadeIn);
        return true;
    }

    // A start in the middle of a waveform would click.
    private static Ramp FadeInAt(double position) => Ramp.Between(position > 0 ? default : Vector4.One, Vector4.One);

    private void RenderPiece(Span<float> into, double rate, bool loops, Span<float> window)
    {
        int frames = Sound!.Frames, count = into.Length / 2;
        if (!loops)
        {
            // The output frames left until the end of the sound, or until its start when playing backwards.
            double left = rate > 0 ? (frames - Position) / rate : (Position + 1e-9) / -rate;
            if (left <= count)
            {
                count = Math.Max(0, (int)Math.Ceiling(left));
                HasEnded = true;
            }
        }

        double last = Position + rate * Math.Max(0, count - 1);
        SincKernel kernel = Sound.Kernel;
        int lowest = (int)Math.Floor(Math.Min(Position, last)), first = lowest - kernel.Before;
        int needed = (int)Math.Floor(Math.Max(Position, last)) - lowest + kernel.Taps + 1;
        Span<float> samples = window[..(needed * 2)];
        if (loops)
            ReadLooped(Sound, first, samples);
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

        Position += rate * (into.Length / 2);
        if (HasEnded)
            Position = rate > 0 ? frames : 0;
        else if (loops)
            Position -= Math.Floor(Position / frames) * frames;
    }

    private static void ReadLooped(SoundData sound, int first, Span<float> into)
    {
        first -= (int)Math.Floor((double)first / sound.Frames) * sound.Frames;
        while (into.Length > 0)
        {
            int count = Math.Min(into.Length, (sound.Frames - first) * 2);
            sound.ReadStereo(first, into[..count]);
            into = into[count..];
            first = 0;
        }
    }
}
