using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Scene;

namespace Engine.Audio;

/// <summary>Plays a clip from where it stands.</summary>
public sealed class AudioEmitter : Component, IVoiceSource
{
    private const float FastestPitch = 3;

    [Stored] private Curve?[] curves = new Curve?[4];
    private readonly List<(ISoundFilter Filter, SoundEffect Effect)> effects = [];
    private ISampleListener[]? listeners;
    private SoundClip? clip;
    private float spatialBlend, spread, reverbZoneMix = 1;
    private Voice? voice;
    private Mode mode;
    private double place, startAt, endAt;
    private int start;
    private bool isAtEnd;

    /// <summary>What it plays. Another one ends the sound and begins at its start.</summary>
    public SoundClip? Clip
    {
        get => clip;
        set
        {
            if (ReferenceEquals(clip, value))
                return;
            Stop();
            clip = value;
        }
    }

    /// <summary>The mixer group that hears it; without one it goes past the mixer.</summary>
    public MixerGroup? Output { get; set; }

    /// <summary>The linear gain, from 0 to 1. NaN is refused with a warning.</summary>
    public float Volume { get; set => field = IsNumber(value) ? value : field; } = 1;

    /// <summary>The playing rate, from -3 to 3; negative plays backwards. NaN is refused with a warning.</summary>
    public float Pitch { get; set => field = IsNumber(value) ? value : field; } = 1;

    /// <summary>The position in seconds.</summary>
    public float Time
    {
        get => clip == null ? 0 : (float)(Position / clip.Frequency);
        set
        {
            if (IsNumber(value))
                MoveTo(clip == null ? 0 : Math.Round((double)value * clip.Frequency));
        }
    }

    /// <summary>From -1 on the left to 1 on the right.</summary>
    public float Pan { get; set; }

    /// <summary>How much the place in the world counts, from 0 to 1.</summary>
    public float SpatialBlend { get => spatialBlend; set => SetPlain(ref spatialBlend, value, AudioCurve.SpatialBlend); }

    /// <summary>How wide a near sound is, in degrees.</summary>
    public float Spread { get => spread; set => SetPlain(ref spread, value, AudioCurve.Spread); }

    /// <summary>Up to here it is at its loudest.</summary>
    public float MinDistance { get; set; } = 1;

    /// <summary>From here on it gets no quieter.</summary>
    public float MaxDistance { get; set; } = 500;

    /// <summary>The position in samples.</summary>
    public int SamplePosition { get => (int)Position; set => MoveTo(value); }

    /// <summary>Who is heard when there are too many; 0 is most important.</summary>
    public int Priority { get; set; } = 128;

    /// <summary>Kept for the game.</summary>
    public float ReverbZoneMix { get => reverbZoneMix; set => SetPlain(ref reverbZoneMix, value, AudioCurve.ReverbZoneMix); }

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
    public bool IsPlaying
    {
        get
        {
            Settle();
            return mode == Mode.Playing;
        }
    }

    private double Position
    {
        get
        {
            Settle();
            return mode == Mode.Playing && voice?.PlaceOf(start) is { } now ? now : place;
        }
    }

    /// <summary>Begins.</summary>
    public void Play() => Play(0);

    /// <summary>Begins when <see cref="AudioOutput.Clock"/> gets there.</summary>
    public void PlayAt(double clock) => Play(clock);

    /// <summary>Begins after so many seconds.</summary>
    public void PlayAfter(float seconds) => Play(AudioOutput.Clock + seconds);

    /// <summary>Moves a start that is still to come.</summary>
    public void MoveStart(double clock)
    {
        if (IsWaiting)
            startAt = clock;
    }

    /// <summary>Ends when <see cref="AudioOutput.Clock"/> gets there.</summary>
    public void EndAt(double clock) => endAt = clock;

    /// <summary>Ends, and goes back to the start.</summary>
    public void Stop()
    {
        mode = Mode.Stopped;
        (place, startAt, endAt, isAtEnd) = (0, 0, 0, false);
    }

    /// <summary>Stands still.</summary>
    public void Pause()
    {
        if (!IsPlaying)
            return;
        place = Position;
        mode = Mode.Paused;
    }

    /// <summary>Goes on after a pause.</summary>
    public void Resume()
    {
        if (mode == Mode.Paused)
            Begin();
    }

    /// <summary>Sets how something changes with distance; null goes back to the plain value.</summary>
    public void SetCurve(AudioCurve kind, Curve? curve) => curves[(int)kind] = curve;

    /// <summary>How something changes with distance; null when it has a plain value.</summary>
    public Curve? GetCurve(AudioCurve kind) => curves[(int)kind];

    /// <summary>The samples that were last heard of it.</summary>
    public void ReadOutput(float[] samples, int channel)
    {
        ArgumentNullException.ThrowIfNull(samples);
        if (voice == null)
            Array.Clear(samples);
        else
            voice.ReadHeard(samples, channel);
    }

    /// <summary>How loud each range of frequencies is, from 0 to half the sample rate; a full sine is about 1.</summary>
    public void ReadSpectrum(float[] bins, int channel, SpectrumWindow window)
    {
        ArgumentNullException.ThrowIfNull(bins);
        if (bins.Length == 0 || voice == null)
        {
            Array.Clear(bins);
            return;
        }

        Spectrum.Of(bins.Length, window).Read(voice, channel, bins);
    }

    internal override void SwitchedOn()
    {
        Module<AudioState>.Current.Add(this);
        if (PlayOnActivation && clip != null)
            Play();
    }

    internal override void SwitchedOff()
    {
        Module<AudioState>.Current.Remove(this);
        Stop();
    }

    void IVoiceSource.Order(SoundFrame frame, in Listener listener)
    {
        Settle();
        if (clip is not { IsPendingDestroy: false, Data: not null } && mode != Mode.Stopped)
            Stop();
        bool plays = mode == Mode.Playing;
        if (!plays && voice is null or { IsQuiet: true })
            return;
        voice ??= new();
        float distance = Vector3.Distance(Transform.Position, listener.Position), share = MaxDistance > 0 ? distance / MaxDistance : 1;
        Vector4 gains = Gains(listener, distance, share);
        int firstEffect = frame.Effects.Count;
        OrderEffects(frame, share);
        frame.Voices.Add((voice, new()
        {
            Sound = plays ? clip!.Data : null,
            Start = start,
            From = place,
            StartAt = Frames(startAt),
            EndAt = Frames(endAt),
            Rate = clip == null ? 1 : Math.Clamp(Pitch, -FastestPitch, FastestPitch) * (double)clip.Frequency / SoundRenderer.SampleRate,
            Loops = Loop,
            Gains = float.IsFinite(gains.LengthSquared()) ? gains : default,
            Priority = Priority,
            Output = Output is { IsPendingDestroy: false } group && !group.Mixer.IsPendingDestroy ? group.Node : null,
            FirstEffect = firstEffect,
            EffectCount = frame.Effects.Count - firstEffect,
            Listeners = listeners,
        }));
    }

    private bool IsWaiting => IsPlaying && startAt > AudioOutput.Clock;

    private static long Frames(double clock) => (long)Math.Round(Math.Max(0, clock) * SoundRenderer.SampleRate);

    private bool IsNumber(float value, [CallerMemberName] string property = "")
    {
        if (float.IsNaN(value))
            Log.Warning($"The audio emitter \"{Name}\" keeps its {property}: NaN is not a valid value.", this);
        return !float.IsNaN(value);
    }

    private void Play(double clock)
    {
        ThrowIfDestroyed();
        Settle();
        if (clip == null)
            return;
        if (!IsAwake)
        {
            Log.Warning($"\"{Name}\" can't play a sound: it is inactive.", this);
            return;
        }

        if (mode != Mode.Stopped || isAtEnd)
            place = 0;
        startAt = clock;
        Begin();
    }

    private void Begin()
    {
        start++;
        mode = Mode.Playing;
        isAtEnd = false;
    }

    private void MoveTo(double samples)
    {
        Settle();
        place = Math.Clamp(samples, 0, clip == null ? double.MaxValue : clip.Samples);
        isAtEnd = false;
        if (mode == Mode.Playing)
            Begin();
    }

    /// <summary>Takes note of an end that the sound came to by itself.</summary>
    private void Settle()
    {
        if (mode != Mode.Playing || voice?.HasEnded(start) != true)
            return;
        place = voice.PlaceOf(start) ?? 0;
        mode = Mode.Stopped;
        (startAt, endAt, isAtEnd) = (0, 0, true);
    }

    private void SetPlain(ref float field, float value, AudioCurve kind)
    {
        field = value;
        curves[(int)kind] = null;
    }

    private void OrderEffects(SoundFrame frame, float distance)
    {
        int listening = 0;
        bool hasNewListener = false;
        foreach (Component component in SceneObject.Components)
        {
            if (component is ISoundFilter filter && !component.IsPendingDestroy && !Knows(filter))
                effects.Add((filter, filter.MakeEffect()));
            if (component is ISampleListener && !component.IsPendingDestroy && component.IsActive)
            {
                hasNewListener |= listening >= (listeners?.Length ?? 0) || !ReferenceEquals(component, listeners![listening]);
                listening++;
            }
        }

        for (int i = 0; i < effects.Count; i++)
        {
            var (filter, effect) = effects[i];
            var component = (Component)filter;
            bool isOn = !component.IsPendingDestroy && component.Enabled && !BypassEffects;
            if (component.IsPendingDestroy && effect.IsOut)
                effects.RemoveAt(i--);
            else
                frame.Effects.Add(new() { Effect = effect, IsOn = isOn, Settings = isOn ? filter.Settings(distance) : default });
        }

        if (hasNewListener || listening != (listeners?.Length ?? 0))
            FindListeners();
    }

    private bool Knows(ISoundFilter filter)
    {
        foreach (var (known, _) in effects)
        {
            if (ReferenceEquals(known, filter))
                return true;
        }

        return false;
    }

    private void FindListeners()
    {
        listeners = [.. SceneObject.GetAll<ISampleListener>().Where(listener => listener is Component { IsPendingDestroy: false, IsActive: true })];
        if (listeners.Length == 0)
            listeners = null;
        else
            SoundRenderer.PrepareListeners();
    }

    /// <summary>From left to left and right, then from right: as in the clip, mixed with what comes from its place.</summary>
    private Vector4 Gains(in Listener listener, float distance, float share)
    {
        if (Mute)
            return default;
        float blend = Math.Clamp(GetCurve(AudioCurve.SpatialBlend)?.At(share) ?? spatialBlend, 0, 1);
        var (left, right) = Sides(Math.Clamp(Pan, -1, 1));
        var flat = new Vector4(left, 0, 0, right);
        if (blend == 0)
            return flat * Volume;
        float width = GetCurve(AudioCurve.Spread)?.At(share) ?? spread;
        float side = distance > 0 ? Vector3.Dot(Transform.Position - listener.Position, listener.Right) / distance : 0;
        (left, right) = Sides(side * MathF.Cos(Math.Clamp(width, 0, 360) * (MathF.PI / 360)));
        var placed = new Vector4(left, right, left, right) * (0.5f * Loudness(distance, share));
        return Vector4.Lerp(flat, placed, blend) * Volume;
    }

    private static (float Left, float Right) Sides(float pan) => (Math.Min(1, 1 - pan), Math.Min(1, 1 + pan));

    private float Loudness(float distance, float share) => Rolloff switch
    {
        Rolloff.Logarithmic => distance <= MinDistance ? 1 : MinDistance / Math.Min(distance, Math.Max(MinDistance, MaxDistance)),
        Rolloff.Linear => MaxDistance > MinDistance ? Math.Clamp((MaxDistance - distance) / (MaxDistance - MinDistance), 0, 1) : distance <= MinDistance ? 1 : 0,
        _ => GetCurve(AudioCurve.CustomRolloff)?.At(share) ?? 1,
    };

    private enum Mode
    {
        Stopped,
        Playing,
        Paused,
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
