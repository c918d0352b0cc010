namespace Engine.Audio;

/// <summary>The audio thread's side of an emitter: plays one sound through the emitter's effects into a mixer group.</summary>
internal sealed class Voice
{
    // The initial size of the output history; a power of two. It grows when a reader asks for more.
    private const int HistoryFrames = 1 << 12;

    private readonly EffectParameters[] effects = new EffectParameters[16];
    private volatile float[] history = new float[HistoryFrames * 2];
    private VoiceParameters parameters;
    private PlayHead current;
    private Ramp gains, previousGains;
    private GroupNode? previousOutput;
    private long endAt;
    private int effectCount, historyEnd;
    private bool wasSilent = true, wasCut;

    // Published to the main thread: the progress is written first, then the id of the playback that it belongs to.
    private double position, endOfRange;
    private int repetitions, reportedPlayback, endedPlayback;
    private volatile bool isQuiet = true;

    /// <summary>True once the voice has stopped and its effects have died away.</summary>
    public bool IsQuiet => isQuiet;

    /// <summary>The stamp of the last frame that listed this voice; -1 while it fades out, 0 when the renderer doesn't hold it.</summary>
    public int Stamp { get; set; }

    /// <summary>For the main thread: the playback that was not muted in the last frame.</summary>
    public int AudiblePlayback { get; set; }

    /// <summary>The position of a playback in sample frames; null until the audio thread has picked it up.</summary>
    public double? PositionOf(int playbackId) => Volatile.Read(ref reportedPlayback) == playbackId ? Volatile.Read(ref position) : null;

    /// <summary>The output frame at which a playback reaches the end of its range; infinite until the audio thread has picked it up.</summary>
    public double EndOfRange(int playbackId) =>
        Volatile.Read(ref reportedPlayback) == playbackId ? Volatile.Read(ref endOfRange) : double.PositiveInfinity;

    /// <summary>How often a playback has repeated its range.</summary>
    public int RepetitionsOf(int playbackId) => Volatile.Read(ref reportedPlayback) == playbackId ? Volatile.Read(ref repetitions) : 0;

    /// <summary>Whether the playback with this id has reached its end.</summary>
    public bool HasEnded(int playbackId) => Volatile.Read(ref endedPlayback) == playbackId;

    public void Apply(in VoiceParameters next, ReadOnlySpan<EffectParameters> settings, SoundRenderer renderer)
    {
        bool isNewPlayback = next.PlaybackId != parameters.PlaybackId, isRerouted = next.Output != parameters.Output;
        bool isCut = isNewPlayback
            || (next.Sound == null ? current.IsSounding || isRerouted || LosesRingingEffect(settings) : next.Rate == 0 && parameters.Rate != 0);
        GroupNode? output = next.Output;
        if (wasSilent)
            previousGains = default;
        else if (isCut)
            RenderTail(renderer);
        else if (isRerouted && previousGains.IsSilent)
            BeginReroute();
        else
            output = parameters.Output; // A running cross-fade finishes first; later frames repeat the new route.

        // An audible sound needs 5 ms to fade out, and a fade-out that has begun can't be cancelled.
        long earliestEnd = renderer.Clock + Ramp.Frames;
        if (isNewPlayback || !current.IsSounding)
            endAt = next.EndAt;
        else if (endAt == 0 || endAt >= earliestEnd)
            endAt = next.EndAt == 0 ? 0 : Math.Max(next.EndAt, earliestEnd);

        if (next.Sound == null)
        {
            current = default;
        }
        else if (isNewPlayback)
        {
            current = new PlayHead(next.Sound, next.From, next.PlaybackId);
            Report(next.From, next, Math.Max(next.StartAt, renderer.Clock));
        }

        effectCount = Math.Min(settings.Length, effects.Length);
        settings[..effectCount].CopyTo(effects);
        parameters = next with { Output = output };
        isQuiet = false;
    }

    /// <summary>Fades out a voice that its source no longer submits.</summary>
    public void FadeOut(SoundRenderer renderer)
    {
        if (!wasSilent)
            RenderTail(renderer);
        // Otherwise an old echo would resume when the emitter is activated again.
        for (int i = 0; i < effectCount; i++)
            effects[i].Effect.DropState();
        Apply(new() { PlaybackId = parameters.PlaybackId }, default, renderer);
    }

    /// <summary>Adds the next block to the voice's mixer group, or to the output.</summary>
    public void Render(Span<float> output, long clock, SoundRenderer renderer)
    {
        Span<float> block = renderer.Scratch.AsSpan(0, output.Length);
        block.Clear();
        bool sounds = RenderCurrent(block, clock, renderer);
        if (!sounds && wasSilent && !AreEffectsRinging() && (parameters.Listeners == null || current.Sound == null))
        {
            AppendHistory(block);
            isQuiet = current.Sound == null;
            return;
        }

        // After a cut, ringing effects continue 5 ms further on: cross-fade from the tail.
        bool resumesEffects = wasCut && AreEffectsRinging(onlyEnabled: true);
        RunEffects(block, renderer);
        if (!previousGains.IsSilent)
            RenderPreviousRoute(block, renderer);
        if (resumesEffects)
            gains.SetTarget(default, atOnce: true);
        gains.SetTarget(parameters.Gains, atOnce: wasSilent && !resumesEffects);
        wasSilent = !sounds && Samples.IsSilent(block);
        wasCut = false;
        Samples.Pan(block, ref gains);
        Samples.ClearIfNotFinite(block);
        Samples.Add(block, parameters.Output == null ? output : parameters.Output.AddInput(output.Length));
        AppendHistory(block);
    }

    /// <summary>Copies the most recent output samples of a channel, the newest last.</summary>
    public void ReadHistory(Span<float> into, int channel)
    {
        if (isQuiet)
        {
            into.Clear();
            return;
        }

        float[] ring = history;
        if (into.Length * 2 > ring.Length)
            history = new float[(int)BitOperations.RoundUpToPowerOf2((uint)into.Length * 2)];
        int index = historyEnd - into.Length * 2 + (channel & 1);
        for (int i = 0; i < into.Length; i++, index += 2)
            into[i] = i < into.Length - ring.Length / 2 ? 0 : ring[index & (ring.Length - 1)];
    }

    /// <summary>Renders a 5 ms fade-out ahead with the old parameters: the new ones may already belong to a pooled emitter's next sound.</summary>
    private void RenderTail(SoundRenderer renderer)
    {
        Span<float> tail = renderer.Scratch.AsSpan(0, Ramp.Frames * 2);
        tail.Clear();
        // A copy, because the position must hold when the pitch drops to 0.
        PlayHead head = current;
        if (head.IsSounding)
            head.Render(tail, parameters.Rate, parameters.Range, renderer.Window);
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
        AddTail(tail, parameters.Output, renderer);
        parameters.Output?.RemoveInput();
        wasSilent = true;
        wasCut = true;
    }

    /// <summary>Starts a cross-fade from the current mixer group to the new one.</summary>
    private void BeginReroute()
    {
        previousOutput = parameters.Output;
        previousOutput?.RemoveInput();
        previousGains = Ramp.Between(gains.Current, default);
        gains.SetTarget(default, atOnce: true);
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
        bool switchesAtOnce = wasSilent && !AreEffectsRinging(onlyEnabled: true);
        for (int i = 0; i < effectCount; i++)
            effects[i].Effect.Run(block, effects[i], switchesAtOnce, renderer);
        if (parameters.Listeners != null)
            renderer.InvokeListeners(parameters.Listeners, block);
    }

    private bool RenderCurrent(Span<float> block, long clock, SoundRenderer renderer)
    {
        if (current.Sound == null || current.HasEnded)
            return false;
        int first = 0, last = block.Length / 2;
        if (!current.HasBegun && parameters.StartAt > clock)
            first = (int)Math.Min(last, parameters.StartAt - clock);
        bool isCut = endAt > 0 && endAt < clock + last;
        if (isCut)
            last = (int)Math.Max(first, endAt - clock);
        bool sounds = first < last && current.Render(block[(first * 2)..(last * 2)], parameters.Rate, parameters.Range, renderer.Window);
        if (endAt > 0)
            FadeTo(endAt - clock, block);
        if (isCut)
            current.HasEnded = true;
        Report(isCut ? 0 : current.Position, parameters, Math.Max(parameters.StartAt, clock + block.Length / 2));
        if (current.HasEnded)
            Volatile.Write(ref endedPlayback, current.PlaybackId);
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

    private void AppendHistory(ReadOnlySpan<float> block)
    {
        float[] ring = history;
        int to = historyEnd & (ring.Length - 1), first = Math.Min(block.Length, ring.Length - to);
        block[..first].CopyTo(ring.AsSpan(to));
        block[first..].CopyTo(ring);
        historyEnd = (to + block.Length) & (ring.Length - 1);
    }

    private void Report(double at, in VoiceParameters playing, long clock)
    {
        Volatile.Write(ref position, at);
        Volatile.Write(ref endOfRange, clock + current.FramesLeft(playing.Rate, playing.Range));
        Volatile.Write(ref repetitions, current.Repetitions);
        Volatile.Write(ref reportedPlayback, current.PlaybackId);
    }

    private bool LosesRingingEffect(ReadOnlySpan<EffectParameters> settings)
    {
        for (int i = 0; i < effectCount; i++)
        {
            bool isKept = false;
            foreach (ref readonly EffectParameters kept in settings)
                isKept |= kept.Effect == effects[i].Effect;
            if (!isKept && effects[i].Effect.IsRinging)
                return true;
        }

        return false;
    }

    private bool AreEffectsRinging(bool onlyEnabled = false)
    {
        for (int i = 0; i < effectCount; i++)
        {
            if (effects[i].Effect.IsRinging && (effects[i].IsOn || !onlyEnabled))
                return true;
        }

        return false;
    }
}
