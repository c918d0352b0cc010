namespace Engine.Audio;

/// <summary>The audio thread's side of an emitter: plays one sound through the emitter's effects into a mixer group.</summary>
internal sealed class Voice
{
    // The initial size of the output history; a power of two. It grows when a reader asks for more.
    private const int HeardFrames = 1 << 12;

    private readonly EffectOrders[] effects = new EffectOrders[16];
    private volatile float[] heard = new float[HeardFrames * 2];
    private VoiceOrders orders;
    private PlayHead current;
    private Ramp gains, previousGains;
    private GroupNode? previousOutput;
    private long endAt;
    private int effectCount, heardTo;
    private bool wasSilent = true, wasCut;

    // Published to the main thread: the position is written first, then the id of the playback that it belongs to.
    private double place;
    private int reported, ended;
    private volatile bool isQuiet = true;

    /// <summary>True once the voice has stopped and its effects have died away.</summary>
    public bool IsQuiet => isQuiet;

    /// <summary>The stamp of the last frame that listed this voice; -1 while it fades out, 0 when the renderer doesn't hold it.</summary>
    public int Seen { get; set; }

    /// <summary>The position of a playback in sample frames; null until the audio thread has picked it up.</summary>
    public double? PlaceOf(int start) => Volatile.Read(ref reported) == start ? Volatile.Read(ref place) : null;

    /// <summary>Whether the playback with this id has reached its end.</summary>
    public bool HasEnded(int start) => Volatile.Read(ref ended) == start;

    public void Take(in VoiceOrders now, ReadOnlySpan<EffectOrders> settings, SoundRenderer renderer)
    {
        bool isOtherStart = now.Start != orders.Start, isRerouted = now.Output != orders.Output;
        bool isCut = isOtherStart || (now.Sound == null ? current.IsSounding || isRerouted : now.Rate == 0 && orders.Rate != 0);
        GroupNode? output = now.Output;
        if (wasSilent)
            previousGains = default;
        else if (isCut)
            RenderTail(renderer);
        else if (isRerouted && previousGains.IsSilent)
            BeginReroute();
        else
            output = orders.Output; // A running cross-fade finishes first; later frames repeat the new route.

        // An audible sound needs 5 ms to fade out, and a fade-out that has begun can't be cancelled.
        long earliestEnd = renderer.Clock + Ramp.Frames;
        if (isOtherStart || !current.IsSounding)
            endAt = now.EndAt;
        else if (endAt == 0 || endAt >= earliestEnd)
            endAt = now.EndAt == 0 ? 0 : Math.Max(now.EndAt, earliestEnd);

        if (now.Sound == null)
        {
            current = default;
        }
        else if (isOtherStart)
        {
            current = new PlayHead(now.Sound, now.From, now.Start);
            Report(now.From);
        }

        effectCount = Math.Min(settings.Length, effects.Length);
        settings[..effectCount].CopyTo(effects);
        orders = now with { Output = output };
        isQuiet = false;
    }

    /// <summary>Fades out a voice that its source no longer submits.</summary>
    public void Leave(SoundRenderer renderer)
    {
        if (!wasSilent)
            RenderTail(renderer);
        // Otherwise an old echo would resume when the emitter is activated again.
        for (int i = 0; i < effectCount; i++)
            effects[i].Effect.DropState();
        Take(new() { Start = orders.Start }, default, renderer);
    }

    /// <summary>Adds the next block to the voice's mixer group, or to the output.</summary>
    public void Render(Span<float> output, long clock, SoundRenderer renderer)
    {
        Span<float> block = renderer.Scratch.AsSpan(0, output.Length);
        block.Clear();
        bool sounds = RenderCurrent(block, clock, renderer);
        if (!sounds && wasSilent && !EffectsRing() && (orders.Listeners == null || current.Sound == null))
        {
            Remember(block);
            isQuiet = current.Sound == null;
            return;
        }

        // After a cut, ringing effects continue 5 ms further on: cross-fade from the tail.
        bool resumesEffects = wasCut && EffectsRing(onlyEnabled: true);
        RunEffects(block, renderer);
        if (!previousGains.IsSilent)
            RenderPreviousRoute(block, renderer);
        if (resumesEffects)
            gains.Aim(default, atOnce: true);
        gains.Aim(orders.Gains, atOnce: wasSilent && !resumesEffects);
        wasSilent = !sounds && Samples.IsSilent(block);
        wasCut = false;
        Samples.Pan(block, ref gains);
        Samples.ClearIfNotFinite(block);
        Samples.Add(block, orders.Output == null ? output : orders.Output.Hear(output.Length));
        Remember(block);
    }

    /// <summary>Copies the most recent output samples of a channel, the newest last.</summary>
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

    /// <summary>Renders a 5 ms fade-out ahead with the old parameters: the new ones may already belong to a pooled emitter's next sound.</summary>
    private void RenderTail(SoundRenderer renderer)
    {
        Span<float> tail = renderer.Scratch.AsSpan(0, Ramp.Frames * 2);
        tail.Clear();
        // A copy, because the position must hold when the pitch drops to 0.
        PlayHead head = current;
        if (head.IsSounding)
            head.Render(tail, orders.Rate, orders.Loops, renderer.Window);
        if (endAt > 0)
            FadeTo(endAt - renderer.Clock, tail);
        // The input of the effects fades too, or an echo would repeat the cut.
        if (effectCount > 0)
            FadeTo(Ramp.Frames, tail);
        RunEffects(tail, renderer);
        if (!previousGains.IsSilent)
            RenderPreviousRoute(tail, renderer);
        Samples.Pan(tail, ref gains);
        FadeTo(Ramp.Frames, tail);
        AddTail(tail, orders.Output, renderer);
        orders.Output?.RemoveInput();
        wasSilent = true;
        wasCut = true;
    }

    /// <summary>Starts a cross-fade from the current mixer group to the new one.</summary>
    private void BeginReroute()
    {
        previousOutput = orders.Output;
        previousOutput?.RemoveInput();
        previousGains = Ramp.Between(gains.Now, default);
        gains.Aim(default, atOnce: true);
    }

    private void RenderPreviousRoute(ReadOnlySpan<float> block, SoundRenderer renderer)
    {
        Span<float> copy = renderer.Dry.AsSpan(0, block.Length);
        block.CopyTo(copy);
        Samples.Pan(copy, ref previousGains);
        AddTail(copy, previousOutput, renderer);
    }

    private static void AddTail(Span<float> tail, GroupNode? group, SoundRenderer renderer)
    {
        Samples.ClearIfNotFinite(tail);
        if (group == null)
            renderer.Tails.Add(tail);
        else
            group.AddTail(tail, renderer);
    }

    private void RunEffects(Span<float> block, SoundRenderer renderer)
    {
        // While an effect that stays on still rings, switching another without a fade would feed a step into a delay line.
        bool switchesAtOnce = wasSilent && !EffectsRing(onlyEnabled: true);
        for (int i = 0; i < effectCount; i++)
            effects[i].Effect.Run(block, effects[i], switchesAtOnce, renderer);
        if (orders.Listeners != null)
            renderer.Ask(orders.Listeners, block);
    }

    private bool RenderCurrent(Span<float> block, long clock, SoundRenderer renderer)
    {
        if (current.Sound == null || current.HasEnded)
            return false;
        int first = 0, last = block.Length / 2;
        if (!current.HasBegun && orders.StartAt > clock)
            first = (int)Math.Min(last, orders.StartAt - clock);
        bool isCut = endAt > 0 && endAt < clock + last;
        if (isCut)
            last = (int)Math.Max(first, endAt - clock);
        bool sounds = first < last && current.Render(block[(first * 2)..(last * 2)], orders.Rate, orders.Loops, renderer.Window);
        if (endAt > 0)
            FadeTo(endAt - clock, block);
        if (isCut)
            current.HasEnded = true;
        Report(isCut ? 0 : current.Place);
        if (current.HasEnded)
            Volatile.Write(ref ended, current.Start);
        return sounds;
    }

    /// <summary>Fades out over the 5 ms before frame <paramref name="end"/>, along an S-curve.</summary>
    private static void FadeTo(long end, Span<float> block)
    {
        for (long i = Math.Max(0, end - Ramp.Frames); i < block.Length / 2; i++)
        {
            float left = Math.Max(0, (float)(end - i) / Ramp.Frames), gain = left * left * (3 - 2 * left);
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

    private bool EffectsRing(bool onlyEnabled = false)
    {
        for (int i = 0; i < effectCount; i++)
        {
            if (effects[i].Effect.Rings && (effects[i].IsOn || !onlyEnabled))
                return true;
        }

        return false;
    }
}
