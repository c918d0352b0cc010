using System.Runtime.InteropServices;

namespace Engine.Audio;

/// <summary>The parameters of one effect. A union, so that any kind reaches the audio thread by value without an allocation.</summary>
[StructLayout(LayoutKind.Explicit)]
internal struct EffectSettings
{
    [FieldOffset(0)] public PassSettings Pass;
    [FieldOffset(0)] public DistortionSettings Distortion;
    [FieldOffset(0)] public EchoSettings Echo;
    [FieldOffset(0)] public ChorusSettings Chorus;
    [FieldOffset(0)] public ReverbSettings Reverb;
}

internal readonly record struct PassSettings(float CutoffHz, float Resonance);

internal readonly record struct DistortionSettings(float Level);

internal readonly record struct EchoSettings(float DelayMs, float Decay, float Dry, float Wet);

internal readonly record struct ChorusSettings(float Dry, float Wet1, float Wet2, float Wet3, float DelayMs, float RateHz, float Depth);

internal readonly record struct ReverbSettings(float Dry, float Wet, float DecaySeconds, float Damping, float PreDelayMs, float Width);
