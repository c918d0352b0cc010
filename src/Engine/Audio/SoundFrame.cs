namespace Engine.Audio;

/// <summary>All that the main thread wants to be heard, as of one frame. The audio thread takes it as a whole.</summary>
internal sealed class SoundFrame
{
    public List<(Voice Voice, VoiceOrders Orders)> Voices { get; } = [];

    /// <summary>What the filters of all voices are set to, one after the other.</summary>
    public List<EffectOrders> Effects { get; } = [];

    public List<(MixerGraph Graph, float[] Values)> Mixers { get; } = [];

    public void Clear()
    {
        Voices.Clear();
        Effects.Clear();
    }

    /// <summary>Copies the values of a mixer into arrays that are kept for the next time.</summary>
    public void CopyValues(IReadOnlyList<Mixer> all)
    {
        bool isSame = Mixers.Count == all.Count;
        for (int i = 0; isSame && i < all.Count; i++)
            isSame = Mixers[i].Graph == all[i].Graph;
        if (!isSame)
        {
            Mixers.Clear();
            foreach (Mixer mixer in all)
                Mixers.Add((mixer.Graph, new float[mixer.Values.Length]));
        }

        for (int i = 0; i < all.Count; i++)
            all[i].Values.CopyTo(Mixers[i].Values, 0);
    }
}

/// <summary>What an emitter wants of its voice.</summary>
internal struct VoiceOrders
{
    /// <summary>What it plays; null for nothing.</summary>
    public SoundData? Sound;

    /// <summary>Another number is another start.</summary>
    public int Start;

    /// <summary>Where in the sound it starts, in samples.</summary>
    public double From;

    /// <summary>When it starts and ends, in samples of the output; 0 is at once, and never.</summary>
    public long StartAt, EndAt;

    /// <summary>Samples of the sound for each one of the output.</summary>
    public double Rate;
    public bool Loops;

    /// <summary>From left to left and right, then from right.</summary>
    public Vector4 Gains;

    /// <summary>Lower ones are heard first when there are too many.</summary>
    public int Priority;

    /// <summary>Null: past the mixer.</summary>
    public GroupNode? Output;
    public int FirstEffect, EffectCount;
    public ISampleListener[]? Listeners;
}

/// <summary>What a filter is set to.</summary>
internal struct EffectOrders
{
    public SoundEffect Effect;
    public bool IsOn;
    public EffectSettings Settings;
}
