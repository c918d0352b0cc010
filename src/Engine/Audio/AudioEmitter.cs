using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Scene;

namespace Engine.Audio;

/// <summary>Plays a sound clip, optionally positioned in 3D relative to the main camera.</summary>
public sealed class AudioEmitter : Component, IVoiceSource
{
    private const float MaxPitch = 3;

    [Stored] private Curve?[] curves = new Curve?[4];
    private readonly List<(ISoundFilter Filter, SoundEffect Effect)> effects = [];
    private ISampleListener[]? listeners;
    private SoundClip? clip;
    private float spatialBlend, spread, reverbZoneMix = 1;
    private Voice? voice;
    private Mode mode;
    private double position, startAt, endAt;
    private int playbackId;
    private bool isAtEnd;

    /// <summary>The clip to play. Assigning a different one stops playback and rewinds.</summary>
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

    /// <summary>The mixer group to play into; null bypasses the mixer.</summary>
    public MixerGroup? Output { get; set; }

    /// <summary>The linear gain, from 0 to 1. NaN is refused with a warning.</summary>
    public float Volume { get; set => field = IsNumber(value) ? value : field; } = 1;

    /// <summary>The playback rate, from -3 to 3; negative plays backwards. NaN is refused with a warning.</summary>
    public float Pitch { get; set => field = IsNumber(value) ? value : field; } = 1;

    /// <summary>The playback position in seconds. It advances in steps of about 20 ms, the length of a device's audio buffer.</summary>
    public float Time
    {
        get => clip == null ? 0 : (float)(Position / clip.Frequency);
        set
        {
            if (IsNumber(value))
                MoveTo(clip == null ? 0 : Math.Round((double)value * clip.Frequency));
        }
    }

    /// <summary>The stereo pan, from -1 (left) to 1 (right).</summary>
    public float Pan { get; set; }

    /// <summary>Blends from 2D (0) to fully positional (1) sound. Setting it removes its distance curve.</summary>
    public float SpatialBlend { get => spatialBlend; set => SetConstant(ref spatialBlend, value, AudioCurve.SpatialBlend); }

    /// <summary>The stereo spread of a positional sound, from 0 to 360 degrees. Setting it removes its distance curve.</summary>
    public float Spread { get => spread; set => SetConstant(ref spread, value, AudioCurve.Spread); }

    /// <summary>The distance up to which the sound has full volume.</summary>
    public float MinDistance { get; set; } = 1;

    /// <summary>The distance at which attenuation stops. Distance curves are normalized to it.</summary>
    public float MaxDistance { get; set; } = 500;

    /// <summary>The playback position in sample frames.</summary>
    public int SamplePosition { get => (int)Position; set => MoveTo(value); }

    /// <summary>Decides which voices stay audible when too many play at once; 0 is the highest priority.</summary>
    public int Priority { get; set; } = 128;

    /// <summary>Stored only: it has no effect on the sound.</summary>
    public float ReverbZoneMix { get => reverbZoneMix; set => SetConstant(ref reverbZoneMix, value, AudioCurve.ReverbZoneMix); }

    /// <summary>Stored only: it has no effect on the sound.</summary>
    public float DopplerLevel { get; set; } = 1;

    /// <summary>Stored only: it has no effect on the sound.</summary>
    public VelocityUpdate VelocityUpdate { get; set; }

    /// <summary>Stored only: it has no effect on the sound.</summary>
    public bool IgnoreListenerVolume { get; set; }

    /// <summary>Stored only: it has no effect on the sound.</summary>
    public bool IgnoreListenerPause { get; set; }

    /// <summary>Stored only: it has no effect on the sound.</summary>
    public bool Spatialize { get; set; }

    /// <summary>Stored only: it has no effect on the sound.</summary>
    public bool SpatializeAfterEffects { get; set; }

    /// <summary>Stored only: it has no effect on the sound.</summary>
    public bool BypassListenerEffects { get; set; }

    /// <summary>Stored only: it has no effect on the sound.</summary>
    public bool BypassReverbZones { get; set; }

    public bool Loop { get; set; }

    /// <summary>The part of the clip to play, with its fades. It stays when the clip changes.</summary>
    [NotStored] public PlayRange Range { get; set; }

    /// <summary>How often the current playback has repeated its range.</summary>
    public int Repetitions
    {
        get
        {
            CheckEnded();
            return mode == Mode.Playing && voice != null ? voice.RepetitionsOf(playbackId) : 0;
        }
    }

    /// <summary>Silences the emitter while playback continues.</summary>
    public bool Mute { get; set; }

    /// <summary>Starts playback whenever the emitter becomes active.</summary>
    public bool PlayOnActivation { get; set; } = true;

    /// <summary>Skips the filter components on this object.</summary>
    public bool BypassEffects { get; set; }

    /// <summary>How the volume falls with distance.</summary>
    public Rolloff Rolloff { get; set; }

    /// <summary>True while playing or waiting for a scheduled start; false while paused.</summary>
    public bool IsPlaying
    {
        get
        {
            CheckEnded();
            return mode == Mode.Playing;
        }
    }

    /// <summary>True while an effect, such as an echo, is still heard after the end of playback.</summary>
    public bool IsRinging => !IsPlaying && effects.Count > 0 && voice is { IsQuiet: false };

    private double Position
    {
        get
        {
            CheckEnded();
            return mode == Mode.Playing && voice?.PositionOf(playbackId) is { } now ? now : position;
        }
    }

    /// <summary>Starts playback, or restarts it. Does nothing without a clip; logs a warning when the emitter is inactive.</summary>
    public void Play() => Play(0);

    /// <summary>Schedules playback to start at a time of <see cref="AudioOutput.Clock"/>.</summary>
    public void PlayAt(double clock) => Play(clock);

    /// <summary>Schedules playback to start after a delay.</summary>
    public void PlayAfter(float seconds) => Play(AudioOutput.Clock + seconds);

    /// <summary>Reschedules a pending start to another time of <see cref="AudioOutput.Clock"/>. Does nothing once playback has begun.</summary>
    public void MoveStart(double clock)
    {
        if (IsWaiting)
            startAt = clock;
    }

    /// <summary>Schedules playback to end at a time of <see cref="AudioOutput.Clock"/>.</summary>
    public void EndAt(double clock) => endAt = clock;

    /// <summary>
    /// The time of <see cref="AudioOutput.Clock"/> at which playback will be that many of the clip's sample frames away from the end of its range,
    /// at the present pitch. Infinite while nothing moves.
    /// </summary>
    public double ClockBeforeEnd(double frames)
    {
        CheckEnded();
        if (mode != Mode.Playing || Rate == 0)
            return double.PositiveInfinity;
        double end = voice?.PositionOf(playbackId) != null ? voice.EndOfRange(playbackId) : ExpectedEnd();
        return (end - frames / Math.Abs(Rate)) / SoundRenderer.SampleRate;
    }

    /// <summary>Stops playback, rewinds and cancels any scheduled start or end.</summary>
    public void Stop()
    {
        mode = Mode.Stopped;
        position = 0;
        startAt = 0;
        endAt = 0;
        isAtEnd = false;
    }

    /// <summary>Halts playback and keeps the position for <see cref="Resume"/>.</summary>
    public void Pause()
    {
        if (!IsPlaying)
            return;
        position = Position;
        mode = Mode.Paused;
    }

    /// <summary>Continues after <see cref="Pause"/>; does nothing otherwise.</summary>
    public void Resume()
    {
        if (mode == Mode.Paused)
            Begin();
    }

    /// <summary>Drives a setting by a curve over distance, where 1 is <see cref="MaxDistance"/>. Null restores the constant value.</summary>
    public void SetCurve(AudioCurve kind, Curve? curve) => curves[(int)kind] = curve;

    /// <summary>The distance curve of a setting; null when the setting is constant.</summary>
    public Curve? GetCurve(AudioCurve kind) => curves[(int)kind];

    /// <summary>Fills the array with the most recent output samples of channel 0 (left) or 1 (right), the newest last.</summary>
    public void ReadOutput(float[] samples, int channel)
    {
        ArgumentNullException.ThrowIfNull(samples);
        if (voice == null)
            Array.Clear(samples);
        else
            voice.ReadHistory(samples, channel);
    }

    /// <summary>Fills the array with FFT magnitudes of the recent output, from 0 Hz to half the sample rate. A full-scale sine gives about 1.</summary>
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
        foreach (var (filter, effect) in effects)
            Module<AudioState>.Current.Effects.Return(filter, effect);
        effects.Clear();
    }

    void IVoiceSource.Submit(SoundFrame frame, in Listener listener)
    {
        CheckEnded();
        if (clip.OrNull() is not { Data: not null } && mode != Mode.Stopped)
            Stop();
        bool plays = mode == Mode.Playing;
        if (!plays && voice is null or { IsQuiet: true })
            return;
        voice ??= new();
        float distance = Vector3.Distance(Transform.Position, listener.Position), normalizedDistance = MaxDistance > 0 ? distance / MaxDistance : 1;
        Vector4 gains = Gains(listener, distance, normalizedDistance);
        MixerGroup? group = Output != null && Output.Mixer != null ? Output : null;
        int firstEffect = frame.Effects.Count;
        SubmitEffects(frame, normalizedDistance);
        frame.Voices.Add((voice, new()
        {
            Sound = plays ? clip!.Data : null,
            PlaybackId = playbackId,
            From = position,
            StartAt = Frames(startAt),
            EndAt = Frames(endAt),
            Rate = Rate,
            Range = Loop ? Range with { Repeats = true, FadeIn = default, FadeOut = default } : Range,
            Gains = float.IsFinite(gains.LengthSquared()) ? gains : default,
            Priority = Priority,
            Loudness = gains.Length() * (group?.Node.LoudestGain(group.Mixer.Values) ?? 1),
            Output = group?.Node,
            FirstEffect = firstEffect,
            EffectCount = frame.Effects.Count - firstEffect,
            Listeners = listeners,
        }));
    }

    private double Rate => clip == null ? 1 : Math.Clamp(Pitch, -MaxPitch, MaxPitch) * (double)clip.Frequency / SoundRenderer.SampleRate;

    private bool IsWaiting => IsPlaying && startAt > AudioOutput.Clock;

    /// <summary>Where a playback will end that the audio thread hasn't picked up yet.</summary>
    private double ExpectedEnd()
    {
        double left = Rate > 0 ? clip!.Samples - Range.CutAtEnd - position : position - Range.CutAtStart;
        return Math.Max(startAt, AudioOutput.Clock) * SoundRenderer.SampleRate + Math.Max(0, left) / Math.Abs(Rate);
    }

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
        CheckEnded();
        if (clip == null)
            return;
        // A script that comes first may play the sound in its OnEnabled.
        Wake();
        if (!IsAwake)
        {
            Log.Warning($"\"{Name}\" can't play a sound: it is inactive.", this);
            return;
        }

        if (mode != Mode.Stopped || isAtEnd || position < Range.CutAtStart)
            position = Range.CutAtStart;
        startAt = clock;
        Begin();
    }

    private void Begin()
    {
        playbackId++;
        mode = Mode.Playing;
        isAtEnd = false;
    }

    private void MoveTo(double samples)
    {
        CheckEnded();
        position = Math.Clamp(samples, 0, clip == null ? double.MaxValue : clip.Samples);
        isAtEnd = false;
        if (mode == Mode.Playing)
            Begin();
    }

    /// <summary>Switches to the stopped state when the audio thread has reached the end of the sound.</summary>
    private void CheckEnded()
    {
        if (mode != Mode.Playing || voice?.HasEnded(playbackId) != true)
            return;
        position = voice.PositionOf(playbackId) ?? 0;
        mode = Mode.Stopped;
        startAt = 0;
        endAt = 0;
        isAtEnd = true;
    }

    private void SetConstant(ref float field, float value, AudioCurve kind)
    {
        field = value;
        curves[(int)kind] = null;
    }

    private void SubmitEffects(SoundFrame frame, float distance)
    {
        EffectPool pool = Module<AudioState>.Current.Effects;
        int listening = 0;
        bool hasNewListener = false;
        foreach (Component component in SceneObject.Components)
        {
            if (component is ISoundFilter filter && !component.IsPendingDestroy && !HasEffect(filter))
                effects.Add((filter, pool.Rent(filter)));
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
            if (component.IsPendingDestroy && effect.IsFadedOut)
            {
                pool.Return(filter, effect);
                effects.RemoveAt(i--);
            }
            else
            {
                frame.Effects.Add(new() { Effect = effect, IsOn = isOn, Settings = isOn ? filter.Settings(distance) : default });
            }
        }

        if (hasNewListener || listening != (listeners?.Length ?? 0))
            FindListeners();
    }

    private bool HasEffect(ISoundFilter filter)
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
        listeners = [.. SceneObject.GetAll<ISampleListener>().Where(listener => (listener as Component).OrNull() is { IsActive: true })];
        if (listeners.Length == 0)
            listeners = null;
        else
            SoundRenderer.PrepareListeners();
    }

    /// <summary>The 2×2 gain matrix for <see cref="Samples.Pan"/>: the 2D pan and the positional pan, mixed by the spatial blend.</summary>
    private Vector4 Gains(in Listener listener, float distance, float normalizedDistance)
    {
        if (Mute)
            return default;
        float blend = Math.Clamp(GetCurve(AudioCurve.SpatialBlend)?.At(normalizedDistance) ?? spatialBlend, 0, 1);
        var (left, right) = PanGains(Math.Clamp(Pan, -1, 1));
        var flat = new Vector4(left, 0, 0, right);
        if (blend == 0)
            return flat * Volume;
        float width = GetCurve(AudioCurve.Spread)?.At(normalizedDistance) ?? spread;
        float side = distance > 0 ? Vector3.Dot(Transform.Position - listener.Position, listener.Right) / distance : 0;
        (left, right) = PanGains(side * MathF.Cos(Math.Clamp(width, 0, 360) * (MathF.PI / 360)));
        var positional = new Vector4(left, right, left, right) * (0.5f * Attenuation(distance, normalizedDistance));
        return Vector4.Lerp(flat, positional, blend) * Volume;
    }

    private static (float Left, float Right) PanGains(float pan) => (Math.Min(1, 1 - pan), Math.Min(1, 1 + pan));

    private float Attenuation(float distance, float normalizedDistance) => Rolloff switch
    {
        Rolloff.Logarithmic => distance <= MinDistance ? 1 : MinDistance / Math.Min(distance, Math.Max(MinDistance, MaxDistance)),
        Rolloff.Linear => MaxDistance > MinDistance
            ? Math.Clamp((MaxDistance - distance) / (MaxDistance - MinDistance), 0, 1)
            : distance <= MinDistance ? 1 : 0,
        _ => GetCurve(AudioCurve.CustomRolloff)?.At(normalizedDistance) ?? 1,
    };

    private enum Mode
    {
        Stopped,
        Playing,
        Paused,
    }
}

/// <summary>How an emitter's volume falls with distance.</summary>
public enum Rolloff
{
    /// <summary>Inversely proportional to the distance.</summary>
    Logarithmic,
    /// <summary>Linearly, reaching silence at the maximum distance.</summary>
    Linear,
    /// <summary>By the emitter's <see cref="AudioCurve.CustomRolloff"/> curve.</summary>
    Custom,
}

/// <summary>The emitter settings that a curve over distance can drive.</summary>
public enum AudioCurve
{
    /// <summary>The volume, when the rolloff is <see cref="Rolloff.Custom"/>.</summary>
    CustomRolloff,
    /// <summary>Drives <see cref="AudioEmitter.SpatialBlend"/>.</summary>
    SpatialBlend,
    /// <summary>Stored only: it has no effect on the sound.</summary>
    ReverbZoneMix,
    /// <summary>Drives <see cref="AudioEmitter.Spread"/>.</summary>
    Spread,
}

/// <summary>When an emitter's velocity would be sampled. Stored only: it has no effect on the sound.</summary>
public enum VelocityUpdate
{
    Auto,
    /// <summary>Once per frame.</summary>
    Frame,
    /// <summary>Once per physics step.</summary>
    Fixed,
}

/// <summary>The window function applied before the FFT.</summary>
public enum SpectrumWindow
{
    /// <summary>No windowing: the sharpest peaks and the most leakage.</summary>
    Rectangular,
    /// <summary>A compromise between peak width and leakage.</summary>
    Hann,
    /// <summary>The widest peaks and the least leakage.</summary>
    Blackman,
}
