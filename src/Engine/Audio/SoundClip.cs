using Engine.Scene;

namespace Engine.Audio;

/// <summary>Decoded audio that an <see cref="AudioEmitter"/> plays.</summary>
public sealed class SoundClip : EngineObject
{
    internal SoundClip(SoundData data, ClipLoading loading = ClipLoading.Decompressed)
    {
        (Data, Loading) = (data, loading);
        Frequency = data.Frequency;
        Channels = data.Channels;
        Samples = data.Frames;
    }

    /// <summary>Creates a silent clip to fill with <see cref="Write"/>. The caller owns it. Throws when a size or the frequency is below 1.</summary>
    public static SoundClip Create(string name, int samples, int channels, int frequency, bool streamed)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(samples, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(channels, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(frequency, 1);
        return new(new FloatSound(samples, channels, frequency), streamed ? ClipLoading.Streaming : ClipLoading.Decompressed) { Name = name };
    }

    /// <summary>The sample rate in Hz.</summary>
    public int Frequency { get; }

    public int Channels { get; }

    /// <summary>The length in samples per channel.</summary>
    public int Samples { get; }

    /// <summary>The duration in seconds.</summary>
    public float Length => (float)Samples / Frequency;

    /// <summary>Always false: ambisonic clips are not supported.</summary>
    public bool Ambisonic => false;

    /// <summary>Always true: a clip is decoded completely when it is loaded.</summary>
    public bool Preload => true;

    /// <summary>Always false: a loaded clip has no samples left to load.</summary>
    public bool LoadInBackground => false;

    /// <summary>The declared load type. The samples are held decoded in memory regardless.</summary>
    public ClipLoading Loading { get; }

    /// <summary>Loaded until the clip is destroyed, then Unloaded.</summary>
    public ClipState State => Data == null ? ClipState.Unloaded : ClipState.Loaded;

    /// <summary>The samples; null once the clip is destroyed.</summary>
    internal SoundData? Data { get; private set; }

    /// <summary>Copies interleaved samples out, padding with silence. False when the clip is destroyed or the offset is out of range.</summary>
    /// <param name="offset">The start, in samples per channel.</param>
    public bool Read(float[] data, int offset)
    {
        ArgumentNullException.ThrowIfNull(data);
        if (Data == null || offset < 0 || offset >= Samples)
            return false;
        for (int i = 0, place = offset * Channels; i < data.Length; i++, place++)
            data[i] = place < Samples * Channels ? Data[place] : 0;
        return true;
    }

    /// <summary>Copies interleaved samples in, up to the clip's end. False when the clip is destroyed or the offset is out of range.</summary>
    /// <param name="offset">The start, in samples per channel.</param>
    public bool Write(float[] data, int offset)
    {
        ArgumentNullException.ThrowIfNull(data);
        if (Data == null || offset < 0 || offset >= Samples)
            return false;
        for (int i = 0, place = offset * Channels; i < data.Length && place < Samples * Channels; i++, place++)
            Data[place] = data[i];
        return true;
    }

    /// <summary>
    /// True when playback can go on at frame <paramref name="start"/> after reaching frame <paramref name="end"/> without a click:
    /// the step is no larger than those of the sound around it, or than the one with which the clip itself begins.
    /// </summary>
    public bool CanContinue(int end, int start)
    {
        const int near = 32;
        if (Data == null)
            return false;
        Span<float> frames = stackalloc float[near * 4];
        Data.ReadStereo(end - near, frames[..(near * 2)]);
        Data.ReadStereo(start, frames[(near * 2)..]);
        float usual = 0, joint = 0;
        for (int i = 2; i < frames.Length; i++)
        {
            float step = Math.Abs(frames[i] - frames[i - 2]);
            if (i / 2 == near)
                joint = Math.Max(joint, step);
            else
                usual = Math.Max(usual, step);
        }

        // Quiet sounds have steps of a single 16-bit unit.
        const float inaudible = 0.001f;
        // An encoder changes the edges of a loop a little. To begin it anew from silence would be louder.
        float onset = start > 0 ? 0 : Math.Max(Math.Abs(frames[near * 2]), Math.Abs(frames[near * 2 + 1]));
        return joint <= Math.Max(usual + inaudible, onset);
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
    /// <summary>Decoded when loaded.</summary>
    Decompressed,
    /// <summary>Kept compressed in memory.</summary>
    Compressed,
    /// <summary>Read during playback.</summary>
    Streaming,
}

/// <summary>The load state of a clip's samples.</summary>
public enum ClipState
{
    Unloaded,
    Loading,
    Loaded,
    Failed,
}
