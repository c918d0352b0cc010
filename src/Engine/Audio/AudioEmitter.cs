using Engine.Scene;

namespace Engine.Audio;

/// <summary>Plays a clip from where it stands.</summary>
public sealed class AudioEmitter : Component
{
    private readonly Curve?[] curves = new Curve?[4];

    /// <summary>What it plays.</summary>
    public SoundClip? Clip { get; set; }

    /// <summary>The mixer group that hears it; without one it goes past the mixer.</summary>
    public MixerGroup? Output { get; set; }

    /// <summary>How loud it is, from 0 to 1.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>The playing rate, from -3 to 3; negative runs back.</summary>
    public float Pitch { get; set; } = 1;

    /// <summary>The position in seconds.</summary>
    public float Time { get; set; }

    /// <summary>From -1 on the left to 1 on the right.</summary>
    public float Pan { get; set; }

    /// <summary>How much the place in the world counts, from 0 to 1.</summary>
    public float SpatialBlend { get; set; }

    /// <summary>How wide a near sound is, in degrees.</summary>
    public float Spread { get; set; }

    /// <summary>Up to here it is at its loudest.</summary>
    public float MinDistance { get; set; } = 1;

    /// <summary>From here on it gets no quieter.</summary>
    public float MaxDistance { get; set; } = 500;

    /// <summary>The position in samples.</summary>
    public int SamplePosition { get; set; }

    /// <summary>Who is heard when there are too many; 0 is most important.</summary>
    public int Priority { get; set; } = 128;

    /// <summary>Kept for the game.</summary>
    public float ReverbZoneMix { get; set; } = 1;

    /// <summary>Kept for the game.</summary>
    public float DopplerLevel { get; set; } = 1;

    /// <summary>Kept for the game.</summary>
    public VelocityUpdate VelocityUpdate { get; set; }

    /// <summary>Kept for the game.</summary>
    public bool IgnoreListenerVolume { get; set; }

    /// <summary>Kept for the game.</summary>
    public bool IgnoreListenerPause { get; set; }

    /// <summary>Kept for the game.</summary>
    public bool Spatialize { get; set; }

    /// <summary>Kept for the game.</summary>
    public bool SpatializeAfterEffects { get; set; }

    /// <summary>Kept for the game.</summary>
    public bool BypassListenerEffects { get; set; }

    /// <summary>Kept for the game.</summary>
    public bool BypassReverbZones { get; set; }

    /// <summary>Whether it begins again at its end.</summary>
    public bool Loop { get; set; }

    /// <summary>Whether it is silent.</summary>
    public bool Mute { get; set; }

    /// <summary>Whether it plays as soon as it is active.</summary>
    public bool PlayOnActivation { get; set; } = true;

    /// <summary>Whether it passes the filters of its object.</summary>
    public bool BypassEffects { get; set; }

    /// <summary>How it gets quieter with distance.</summary>
    public Rolloff Rolloff { get; set; }

    /// <summary>Whether it plays, or waits for its start.</summary>
    public bool IsPlaying => false;

    /// <summary>Begins.</summary>
    public void Play() { }

    /// <summary>Begins when <see cref="AudioOutput.Clock"/> gets there.</summary>
    public void PlayAt(double clock) { }

    /// <summary>Begins after so many seconds.</summary>
    public void PlayAfter(float seconds) { }

    /// <summary>Moves a start that is still to come.</summary>
    public void MoveStart(double clock) { }

    /// <summary>Ends when <see cref="AudioOutput.Clock"/> gets there.</summary>
    public void EndAt(double clock) { }

    /// <summary>Ends, and goes back to the start.</summary>
    public void Stop() { }

    /// <summary>Stands still.</summary>
    public void Pause() { }

    /// <summary>Goes on after a pause.</summary>
    public void Resume() { }

    /// <summary>Sets how something changes with distance; null goes back to the plain value.</summary>
    public void SetCurve(AudioCurve kind, Curve? curve) => curves[(int)kind] = curve;

    /// <summary>How something changes with distance; null when it has a plain value.</summary>
    public Curve? GetCurve(AudioCurve kind) => curves[(int)kind];

    /// <summary>The samples that were last heard of it.</summary>
    public void ReadOutput(float[] samples, int channel)
    {
        ArgumentNullException.ThrowIfNull(samples);
        Array.Clear(samples);
    }

    /// <summary>How loud each range of frequencies is, from 0 to half the sample rate.</summary>
    public void ReadSpectrum(float[] bins, int channel, SpectrumWindow window)
    {
        ArgumentNullException.ThrowIfNull(bins);
        Array.Clear(bins);
    }
}

/// <summary>How a sound gets quieter with distance.</summary>
public enum Rolloff
{
    /// <summary>As in nature.</summary>
    Logarithmic,
    /// <summary>Evenly, down to nothing.</summary>
    Linear,
    /// <summary>By a curve.</summary>
    Custom,
}

/// <summary>What can change with distance.</summary>
public enum AudioCurve
{
    /// <summary>How loud it is.</summary>
    CustomRolloff,
    /// <summary>How much the place counts.</summary>
    SpatialBlend,
    /// <summary>Kept for the game.</summary>
    ReverbZoneMix,
    /// <summary>How wide it is.</summary>
    Spread,
}

/// <summary>When an emitter's speed is measured.</summary>
public enum VelocityUpdate
{
    /// <summary>As fits.</summary>
    Auto,
    /// <summary>With the frames.</summary>
    Frame,
    /// <summary>With the steps of physics.</summary>
    Fixed,
}

/// <summary>How samples are weighed for a spectrum.</summary>
public enum SpectrumWindow
{
    /// <summary>All alike.</summary>
    Rectangular,
    /// <summary>The middle most.</summary>
    Hann,
    /// <summary>The middle even more.</summary>
    Blackman,
}
