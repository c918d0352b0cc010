namespace Engine.Audio;

/// <summary>The audio thread's side of an emitter: the sound that it plays, and for a moment the one before.</summary>
internal sealed class Voice
{
    // A power of two; more is kept once somebody asks for more.
    private const int HeardFrames = 1 << 12;

    private const float Quiet = 1e-5f;

    private readonly EffectOrders[] effects = new EffectOrders[16];
    private volatile float[] heard = new float[HeardFrames * 2];
    private VoiceOrders orders;
    private PlayHead current, fading;
    private Ramp fadeOut, gains;
    private int effectCount, heardTo;
    private bool wasSilent = true;

    // Told to the main thread: first the place, then of which start it is.
    private double place;
    private int reported, ended;
    private volatile bool isQuiet = true;

    /// <summary>Whether nothing of it sounds any more.</summary>
    public bool IsQuiet => isQuiet;

    /// <summary>The last frame of orders that knew it.</summary>
    public int Seen { get; set; }

    /// <summary>Where a start has got to; null before the audio thread has taken it up.</summary>
    public double? PlaceOf(int start) => Volatile.Read(ref reported) == start ? Volatile.Read(ref place) : null;

    /// <summary>Whether a start has come to its end.</summary>
    public bool HasEnded(int start) => Volatile.Read(ref ended) == start;

    public void Take(in VoiceOrders now, ReadOnlySpan<EffectOrders> settings)
    {
        effectCount = Math.Min(settings.Length, effects.Length);
        settings[..effectCount].CopyTo(effects);
        if (now.Start != orders.Start || now.Sound == null)
        {
            if (current.IsSounding)
            {
                // What is cut off goes within 5 ms.
                fading = current;
                fadeOut.Aim(Vector4.One, atOnce: true);
                fadeOut.Aim(default, atOnce: false);
            }

            current = default;
            if (now.Sound != null && now.Start != orders.Start)
            {
                current = new() { Sound = now.Sound, Place = now.From, Start = now.Start };
                Report(now.From);
            }
        }

        orders = now;
        isQuiet = false;
    }

    /// <summary>Nobody wants it any more: it falls silent.</summary>
    public void Leave() => Take(new() { Start = orders.Start, Gains = orders.Gains, Output = orders.Output, Rate = orders.Rate }, default);

    /// <summary>Adds the next samples to the group that hears it, or to the output.</summary>
    public void Render(Span<float> output, long clock, SoundRenderer renderer)
    {
        Span<float> block = renderer.Scratch.AsSpan(0, output.Length);
        block.Clear();
        bool sounds = false;
        if (fading.Sound != null)
        {
            sounds = fading.Render(block, orders.Rate, loops: false, renderer.Window);
            for (int i = 0; i < block.Length; i += 2)
            {
                float gain = fadeOut.Next().X;
                block[i] *= gain;
                block[i + 1] *= gain;
            }

            if (fadeOut.IsSilent || !fading.IsSounding)
                fading = default;
        }

        sounds |= RenderCurrent(block, clock, renderer);
        if (!sounds && wasSilent && IsStill())
        {
            Remember(block);
            isQuiet = current.Sound == null;
            return;
        }

        for (int i = 0; i < effectCount; i++)
            effects[i].Effect.Run(block, effects[i], wasSilent, renderer);
        if (orders.Listeners != null)
            renderer.Ask(orders.Listeners, block);
        bool isSilent = !sounds && IsSilent(block);
        gains.Aim(orders.Gains, atOnce: wasSilent);
        wasSilent = isSilent;
        Span<float> into = orders.Output == null ? output : orders.Output.Hear(output.Length);
        for (int i = 0; i < block.Length; i += 2)
        {
            Vector4 g = gains.Next();
            (block[i], block[i + 1]) = (block[i] * g.X + block[i + 1] * g.Z, block[i] * g.Y + block[i + 1] * g.W);
            into[i] += block[i];
            into[i + 1] += block[i + 1];
        }

        Remember(block);
    }

    /// <summary>The last samples of a channel, the newest at the end.</summary>
    public void ReadHeard(Span<float> into, int channel)
    {
        if (isQuiet)
        {
            into.Clear();
            return;
        }

        float[] ring = heard;
        if (into.Length * 2 > ring.Length)
            heard = new float[(int)BitOperations.RoundUpToPowerOf2((uint)into.Length * 2)];
        int place = heardTo - into.Length * 2 + (channel & 1);
        for (int i = 0; i < into.Length; i++, place += 2)
            into[i] = i < into.Length - ring.Length / 2 ? 0 : ring[place & (ring.Length - 1)];
    }

    private bool RenderCurrent(Span<float> block, long clock, SoundRenderer renderer)
    {
        if (current.Sound == null || current.HasEnded)
            return false;
        int first = 0, last = block.Length / 2;
        if (!current.HasBegun && orders.StartAt > clock)
            first = (int)Math.Min(last, orders.StartAt - clock);
        bool isCut = orders.EndAt > 0 && orders.EndAt < clock + last;
        if (isCut)
            last = (int)Math.Max(first, orders.EndAt - clock);
        bool sounds = first < last && current.Render(block[(first * 2)..(last * 2)], orders.Rate, orders.Loops, renderer.Window);
        if (orders.EndAt > 0)
            FadeTo(orders.EndAt - clock, block);
        if (isCut)
            current.HasEnded = true;
        Report(isCut ? 0 : current.Place);
        if (current.HasEnded)
            Volatile.Write(ref ended, current.Start);
        return sounds;
    }

    /// <summary>A set end comes softly too.</summary>
    private static void FadeTo(long end, Span<float> block)
    {
        for (long i = Math.Max(0, end - Ramp.Frames); i < block.Length / 2; i++)
        {
            float gain = Math.Max(0, (float)(end - i) / Ramp.Frames);
            block[(int)i * 2] *= gain;
            block[(int)i * 2 + 1] *= gain;
        }
    }

    private void Remember(ReadOnlySpan<float> block)
    {
        float[] ring = heard;
        int to = heardTo & (ring.Length - 1), first = Math.Min(block.Length, ring.Length - to);
        block[..first].CopyTo(ring.AsSpan(to));
        block[first..].CopyTo(ring);
        heardTo = (to + block.Length) & (ring.Length - 1);
    }

    private void Report(double at)
    {
        Volatile.Write(ref place, at);
        Volatile.Write(ref reported, current.Start);
    }

    private bool IsStill()
    {
        for (int i = 0; i < effectCount; i++)
        {
            if (effects[i].Effect.Rings)
                return false;
        }

        return orders.Listeners == null;
    }

    private static bool IsSilent(ReadOnlySpan<float> block)
    {
        foreach (float sample in block)
        {
            if (Math.Abs(sample) > Quiet)
                return false;
        }

        return true;
    }
}
