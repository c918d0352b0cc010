namespace Engine.Audio;

/// <summary>A snapshot of all voice, effect and mixer parameters in one frame, handed to the audio thread as a whole.</summary>
internal sealed class SoundFrame
{
    public List<(Voice Voice, VoiceParameters Parameters)> Voices { get; } = [];

    /// <summary>The effect parameters of all voices; each voice refers to a range of this list.</summary>
    public List<EffectParameters> Effects { get; } = [];

    public List<(MixerGraph Graph, float[] Values)> Mixers { get; } = [];

    /// <summary>Counts the published frames.</summary>
    public long Number { get; set; }

    public void Clear()
    {
        Voices.Clear();
        Effects.Clear();
    }

    /// <summary>Copies the parameter values of all mixers, reusing the arrays while the set of mixers stays the same.</summary>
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

/// <summary>The parameters that a source sends to its voice each frame.</summary>
internal struct VoiceParameters
{
    /// <summary>The sound to play; null when stopped or paused.</summary>
    public SoundData? Sound;

    /// <summary>Identifies one playback. The source increments it for each play, resume or seek, which makes the voice start over.</summary>
    public int PlaybackId;

    /// <summary>The start position, in sample frames of the sound.</summary>
    public double From;

    /// <summary>The scheduled start and end on the output clock, in sample frames; 0 means unscheduled.</summary>
    public long StartAt, EndAt;

    /// <summary>Source frames per output frame.</summary>
    public double Rate;
    public PlayRange Range;

    /// <summary>The gain matrix: left to left, left to right, right to left, right to right.</summary>
    public Vector4 Gains;

    /// <summary>When too many voices play, those with lower priority values and then the louder ones stay audible.</summary>
    public int Priority;
    public float Loudness;

    /// <summary>The mixer group to play into; null bypasses the mixer.</summary>
    public GroupNode? Output;
    public int FirstEffect, EffectCount;
    public ISampleListener[]? Listeners;
}

/// <summary>The parameters of one effect in one frame.</summary>
internal struct EffectParameters
{
    public SoundEffect Effect;
    public bool IsOn;
    public EffectSettings Settings;
}
