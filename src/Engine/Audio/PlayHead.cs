namespace Engine.Audio;

/// <summary>A place that moves through a sound.</summary>
internal struct PlayHead
{
    public SoundData? Sound;

    /// <summary>In samples of the sound.</summary>
    public double Place;

    /// <summary>Which start of its emitter it is.</summary>
    public int Start;
    public bool HasBegun, HasEnded;

    public readonly bool IsSounding => Sound != null && HasBegun && !HasEnded;

    /// <summary>Adds the next samples; false when there was nothing to add.</summary>
    public bool Render(Span<float> into, double rate, bool loops, Span<float> window)
    {
        if (Sound == null || HasEnded)
            return false;
        HasBegun = true;
        if (rate == 0)
            return false;
        // Fast sounds need more samples than the window takes at once.
        int most = Math.Max(1, (int)((window.Length / 2 - 4) / Math.Abs(rate)));
        for (int done = 0; done < into.Length / 2 && !HasEnded; done += most)
            RenderPiece(into.Slice(done * 2, Math.Min(most * 2, into.Length - done * 2)), rate, loops, window);
        return true;
    }

    private void RenderPiece(Span<float> into, double rate, bool loops, Span<float> window)
    {
        int frames = Sound!.Frames, count = into.Length / 2;
        if (!loops)
        {
            // As many as there are up to the end of the sound, or back to its start.
            double left = rate > 0 ? (frames - Place) / rate : (Place + 1e-9) / -rate;
            if (left <= count)
            {
                count = Math.Max(0, (int)Math.Ceiling(left));
                HasEnded = true;
            }
        }

        double last = Place + rate * Math.Max(0, count - 1);
        int first = (int)Math.Floor(Math.Min(Place, last)) - 1, needed = (int)Math.Floor(Math.Max(Place, last)) + 3 - first;
        Span<float> samples = window[..(needed * 2)];
        if (loops)
            ReadRing(Sound, first, samples);
        else
            Sound.ReadStereo(first, samples);
        for (int i = 0; i < count; i++)
        {
            double at = Place + rate * i - first;
            int whole = (int)at;
            Mix(samples[((whole - 1) * 2)..], (float)(at - whole), into[(i * 2)..]);
        }

        Place += rate * (into.Length / 2);
        if (HasEnded)
            Place = rate > 0 ? frames : 0;
        else if (loops)
            Place -= Math.Floor(Place / frames) * frames;
    }

    /// <summary>The curve through four neighbours, between the second and the third.</summary>
    private static void Mix(ReadOnlySpan<float> four, float t, Span<float> into)
    {
        if (t < 1e-6f)
        {
            into[0] += four[2];
            into[1] += four[3];
            return;
        }

        for (int channel = 0; channel < 2; channel++)
        {
            float a = four[channel], b = four[channel + 2], c = four[channel + 4], d = four[channel + 6];
            into[channel] += b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
        }
    }

    private static void ReadRing(SoundData sound, int first, Span<float> into)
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
