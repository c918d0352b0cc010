using Engine.Scene;

namespace Engine.Audio;

/// <summary>A sound that emitters play.</summary>
public sealed class SoundClip : EngineObject
{
    internal SoundClip(SoundData data, ClipLoading loading = ClipLoading.Decompressed)
    {
        (Data, Loading) = (data, loading);
        (Frequency, Channels, Samples) = (data.Frequency, data.Channels, data.Frames);
    }

    /// <summary>A silent one, to be written.</summary>
    public static SoundClip Create(string name, int samples, int channels, int frequency, bool streamed)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(samples, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(channels, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(frequency, 1);
        return new(new ExactSound(samples, channels, frequency), streamed ? ClipLoading.Streaming : ClipLoading.Decompressed) { Name = name };
    }

    /// <summary>Samples a second.</summary>
    public int Frequency { get; }

    /// <summary>The number of channels.</summary>
    public int Channels { get; }

    /// <summary>Its length in samples of each channel.</summary>
    public int Samples { get; }

    /// <summary>Its length in seconds.</summary>
    public float Length => (float)Samples / Frequency;

    /// <summary>Whether the channels are directions.</summary>
    public bool Ambisonic => false;

    /// <summary>Whether its samples are there when it is loaded.</summary>
    public bool Preload => true;

    /// <summary>Whether its samples come without holding up the frame.</summary>
    public bool LoadInBackground => false;

    /// <summary>How its samples are held.</summary>
    public ClipLoading Loading { get; }

    /// <summary>Whether its samples are there.</summary>
    public ClipState State => Data == null ? ClipState.Unloaded : ClipState.Loaded;

    /// <summary>Null once it is unloaded.</summary>
    internal SoundData? Data { get; private set; }

    /// <summary>Copies samples out, channels in turn, from a sample of each channel on.</summary>
    public bool Read(float[] data, int offset)
    {
        ArgumentNullException.ThrowIfNull(data);
        if (Data == null || offset < 0 || offset >= Samples)
            return false;
        for (int i = 0, place = offset * Channels; i < data.Length; i++, place++)
            data[i] = place < Samples * Channels ? Data[place] : 0;
        return true;
    }

    /// <summary>Copies samples in, channels in turn, from a sample of each channel on.</summary>
    public bool Write(float[] data, int offset)
    {
        ArgumentNullException.ThrowIfNull(data);
        if (Data == null || offset < 0 || offset >= Samples)
            return false;
        for (int i = 0, place = offset * Channels; i < data.Length && place < Samples * Channels; i++, place++)
            Data[place] = data[i];
        return true;
    }

    internal override EngineObject CopyAsset()
    {
        SoundClip copy = Create(Name + "(Clone)", Samples, Channels, Frequency, Loading == ClipLoading.Streaming);
        float[] samples = new float[Samples * Channels];
        Read(samples, 0);
        copy.Write(samples, 0);
        return copy;
    }

    internal override void Remove()
    {
        base.Remove();
        Data = null;
    }
}

/// <summary>How a clip holds its samples.</summary>
public enum ClipLoading
{
    /// <summary>Ready to be played.</summary>
    Decompressed,
    /// <summary>As in its file.</summary>
    Compressed,
    /// <summary>Read while it plays.</summary>
    Streaming,
}

/// <summary>Whether a clip's samples are there.</summary>
public enum ClipState
{
    /// <summary>They are not.</summary>
    Unloaded,
    /// <summary>They are coming.</summary>
    Loading,
    /// <summary>They are.</summary>
    Loaded,
    /// <summary>They can't be read.</summary>
    Failed,
}
