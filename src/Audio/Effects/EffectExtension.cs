/*
 * Compares effects by intensity and edits a set of effect types by adding, removing or replacing
 * bits; an unknown mode changes nothing.
 */
namespace Tovin.NuvoAudio;

public static class EffectExtension
{
    public static bool IsMoreIntenseThan(this Effect x, Effect y) => x.CompareTo(y) > 0;

    internal static EffectType With(this EffectType flags, EffectType effect, SetEffectMode mode) => mode switch
    {
        SetEffectMode.Add => flags | effect,
        SetEffectMode.Remove => flags & ~effect,
        SetEffectMode.Override => effect,
        _ => flags,
    };
}
