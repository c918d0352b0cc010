namespace Engine.Audio;

/// <summary>The audio thread's side of a mixer group: sums its inputs, filters them, and feeds its sends and its parent.</summary>
/// <param name="volume">The index of the volume parameter; -1 without one.</param>
internal sealed class GroupNode(int volume, GroupFilter[] filters, GroupSend[] sends)
{
    private const float SilentDecibels = -80, MaxDecibels = 80;

    private readonly float[] bus = new float[SoundRenderer.BlockFrames * 2];
    private readonly TailBuffer tails = new();
    private Ramp gain;
    private int inputs, previousInputs;

    /// <summary>The group that receives this one's post-volume signal; null when it goes to the final output or nowhere.</summary>
    public GroupNode? Out { get; set; }

    public bool IsOutput { get; set; }

    public GroupSend[] Sends => sends;

    /// <summary>True while a filter or a fade-out still produces sound without input.</summary>
    public bool IsRinging
    {
        get
        {
            foreach (GroupFilter filter in filters)
            {
                if (filter.Effect.IsRinging)
                    return true;
            }

            return !tails.IsEmpty;
        }
    }

    public static float GainOf(float decibels) => decibels > SilentDecibels ? MathF.Pow(10, Math.Min(decibels, MaxDecibels) / 20) : 0;

    /// <summary>The highest gain among the group's outputs: its own volume and its sends.</summary>
    public float LoudestGain(float[] values)
    {
        float loudest = GainAt(volume, values).X;
        foreach (GroupSend send in sends)
            loudest = Math.Max(loudest, GainAt(send.Volume, values).X);
        return loudest;
    }

    /// <summary>Counts one input of this block and returns the bus to which it adds its samples.</summary>
    public Span<float> AddInput(int length)
    {
        if (inputs++ == 0)
            Array.Clear(bus);
        return bus.AsSpan(0, length);
    }

    /// <summary>An input of the last block is gone. When it was the only one, the next sound starts at the new gains without a ramp.</summary>
    public void RemoveInput() => previousInputs--;

    /// <summary>Routes the fade-out of a sound at the gains that this group had last: it may already be set up for another sound.</summary>
    public void AddTail(ReadOnlySpan<float> tail, SoundRenderer renderer)
    {
        if (filters.Length > 0)
        {
            tails.Add(tail);
            return;
        }

        foreach (GroupSend send in sends)
            send.To!.tails.Add(tail, send.Gain.Current.X);
        (IsOutput ? renderer.Tails : Out?.tails)?.Add(tail, gain.Current.X);
    }

    public void Render(Span<float> output, float[] values, SoundRenderer renderer)
    {
        bool wasSilent = previousInputs <= 0 && !IsRinging;
        if (IsRinging)
            tails.MixInto(AddInput(output.Length));
        previousInputs = inputs;
        inputs = 0;
        if (previousInputs == 0)
            return;

        Span<float> block = bus.AsSpan(0, output.Length);
        foreach (GroupFilter filter in filters)
            filter.Effect.Run(block, new() { IsOn = true, Settings = new() { Pass = new(values[filter.Parameter], Resonance: 1) } }, wasSilent, renderer);
        foreach (ref GroupSend send in sends.AsSpan())
        {
            send.Gain.SetTarget(GainAt(send.Volume, values), atOnce: wasSilent);
            Add(block, ref send.Gain, send.To!.AddInput(block.Length));
        }

        gain.SetTarget(GainAt(volume, values), atOnce: wasSilent);
        if (IsOutput)
            Add(block, ref gain, output);
        else if (Out != null)
            Add(block, ref gain, Out.AddInput(block.Length));
    }

    private static Vector4 GainAt(int parameter, float[] values) => new(parameter < 0 ? 1 : GainOf(values[parameter]));

    private static void Add(ReadOnlySpan<float> block, ref Ramp gain, Span<float> into)
    {
        int i = 0;
        for (; i < block.Length && !gain.IsSettled; i += 2)
        {
            float factor = gain.Next().X;
            into[i] += block[i] * factor;
            into[i + 1] += block[i + 1] * factor;
        }

        if (!gain.IsSilent)
            Samples.Add(block[i..], into[i..], gain.Current.X);
    }
}

/// <summary>A filter of a mixer group, with the index of the mixer parameter that holds its cutoff.</summary>
internal sealed record GroupFilter(SoundEffect Effect, int Parameter);

/// <summary>Sends a group's pre-volume signal to another group.</summary>
internal struct GroupSend
{
    public GroupNode? To;

    /// <summary>The index of the mixer parameter that holds the send level; -1 for unity gain.</summary>
    public int Volume;
    public Ramp Gain;
}
