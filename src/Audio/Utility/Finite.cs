using System.Runtime.CompilerServices;

namespace Tovin.NuvoAudio;

/// <summary>Keeps NaN and infinity from game code out of fades and the mixer, where they would stick.</summary>
internal static class Finite
{
    /// <summary>Logs an error for a value that is not finite.</summary>
    public static bool Check(double value, [CallerArgumentExpression(nameof(value))] string name = "")
    {
        if (double.IsFinite(value))
            return true;
        Log.Error(FormattableString.Invariant($"{Utility.LogTitle}{name} must be a finite number, but is {value}. It is ignored."));
        return false;
    }

    public static float Or(float value, float fallback, [CallerArgumentExpression(nameof(value))] string name = "") => Check(value, name) ? value : fallback;
}
