using Engine.Scene;

namespace Engine.Audio;

/// <summary>A sound that emitters play.</summary>
public sealed class SoundClip : EngineObject
{
    private SoundClip() { }

    /// <summary>A silent one, to be written.</summary>
    public static SoundClip Create(string name, int samples, int channels, int frequency, bool streamed) =>
        new() { Name = name, Samples = samples, Channels = channels, Frequency = frequency, Loading = streamed ? ClipLoading.Streaming : ClipLoading.Decompressed };

    /// <summary>Samples a second.</summary>
    public int Frequency { get; private init; }

    /// <summary>The number of channels.</summary>
    public int Channels { get; private init; }

    /// <summary>Its length in samples of each channel.</summary>
    public int Samples { get; private init; }

    /// <summary>Its length in seconds.</summary>
    public float Length => Frequency == 0 ? 0 : (float)Samples / Frequency;

    /// <summary>Whether the channels are directions.</summary>
    public bool Ambisonic => false;

    /// <summary>Whether its samples are there when it is loaded.</summary>
    public bool Preload => true;

    /// <summary>Whether its samples come without holding up the frame.</summary>
    public bool LoadInBackground => false;

    /// <summary>How its samples are held.</summary>
    public ClipLoading Loading { get; private init; }

    /// <summary>Whether its samples are there.</summary>
    public ClipState State => ClipState.Unloaded;

    /// <summary>Copies samples out, channels in turn, from a sample of each channel on.</summary>
    public bool Read(float[] data, int offset) => false;

    /// <summary>Copies samples in, channels in turn, from a sample of each channel on.</summary>
    public bool Write(float[] data, int offset) => false;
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
