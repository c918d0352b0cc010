namespace Engine.Audio;

/// <summary>What a filter does to the samples of one voice or group. It comes and goes within 5 ms.</summary>
internal abstract class SoundEffect
{
    private Ramp share;

    /// <summary>Whether it still sounds after its input has ended.</summary>
    public virtual bool Rings => false;

    /// <summary>Whether it is switched off and heard no more.</summary>
    public bool IsOut => share.IsSilent;

    public void Run(Span<float> block, in EffectOrders orders, bool wasSilent, SoundRenderer renderer)
    {
        share.Aim(orders.IsOn ? Vector4.One : default, atOnce: wasSilent);
        if (share.IsSilent)
            return;
        Span<float> dry = renderer.Dry.AsSpan(0, block.Length);
        block.CopyTo(dry);
        Process(block, orders.Settings);
        for (int i = 0; i < block.Length; i += 2)
        {
            float wet = share.Next().X;
            if (wet == 1)
                return;
            block[i] = dry[i] + (block[i] - dry[i]) * wet;
            block[i + 1] = dry[i + 1] + (block[i + 1] - dry[i + 1]) * wet;
        }
    }

    public abstract void Process(Span<float> block, in EffectSettings settings);
}
