namespace Engine.Audio;

/// <summary>The audio thread's side of a mixer: its groups, each before those that it gives to.</summary>
internal sealed class MixerGraph(GroupNode[] groups, int parameterCount)
{
    private readonly float[] values = new float[parameterCount];

    public void Take(float[] now) => now.CopyTo(values, 0);

    public void Clear()
    {
        foreach (GroupNode group in groups)
            group.Clear();
    }

    public void Render(Span<float> output, SoundRenderer renderer)
    {
        foreach (GroupNode group in groups)
            group.Render(output, values, renderer);
    }
}

/// <summary>Adds up what comes in, filters it, and hands it on.</summary>
internal sealed class GroupNode
{
    private readonly float[] bus = new float[512];
    private readonly GroupFilter[] filters;
    private readonly GroupSend[] sends;
    private readonly int volume;
    private Ramp gain;
    private bool isHeard, wasSilent = true;

    /// <summary>The number of the volume's parameter; -1 without one.</summary>
    public GroupNode(int volume, GroupFilter[] filters, GroupSend[] sends) => (this.volume, this.filters, this.sends) = (volume, filters, sends);

    /// <summary>Where it gives to after its volume; null for nowhere or the output.</summary>
    public GroupNode? Out { get; set; }

    public bool IsOutput { get; set; }

    public GroupSend[] Sends => sends;

    public static float GainOf(float decibels) => decibels <= -80 ? 0 : MathF.Pow(10, decibels / 20);

    public void Clear()
    {
        if (isHeard)
            Array.Clear(bus);
        isHeard = false;
    }

    /// <summary>The place to which samples are added.</summary>
    public Span<float> Hear(int length)
    {
        isHeard = true;
        return bus.AsSpan(0, length);
    }

    public void Render(Span<float> output, float[] values, SoundRenderer renderer)
    {
        if (!isHeard)
        {
            wasSilent = true;
            return;
        }

        Span<float> block = bus.AsSpan(0, output.Length);
        foreach (GroupFilter filter in filters)
            filter.Effect.Process(block, new(values[filter.Parameter], 1));
        for (int i = 0; i < sends.Length; i++)
            sends[i].Gain.Aim(new(sends[i].Volume < 0 ? 1 : GainOf(values[sends[i].Volume])), atOnce: wasSilent);
        gain.Aim(new(volume < 0 ? 1 : GainOf(values[volume])), atOnce: wasSilent);
        wasSilent = false;
        for (int i = 0; i < sends.Length; i++)
            Add(block, ref sends[i].Gain, sends[i].To!.Hear(block.Length));
        if (IsOutput)
            Add(block, ref gain, output);
        else if (Out != null)
            Add(block, ref gain, Out.Hear(block.Length));
    }

    private static void Add(ReadOnlySpan<float> block, ref Ramp gain, Span<float> into)
    {
        for (int i = 0; i < block.Length; i += 2)
        {
            float g = gain.Next().X;
            into[i] += block[i] * g;
            into[i + 1] += block[i + 1] * g;
        }
    }
}

/// <summary>A filter of a group.</summary>
/// <param name="Effect">What it does.</param>
/// <param name="Parameter">The number of its cutoff's parameter.</param>
internal sealed record GroupFilter(SoundEffect Effect, int Parameter);

/// <summary>What a group gives to another one before its volume.</summary>
internal struct GroupSend
{
    public GroupNode? To;

    /// <summary>The number of its volume's parameter; -1 without one.</summary>
    public int Volume;
    public Ramp Gain;
}
