using System.Runtime.CompilerServices;
using Engine.Application;

namespace QUON.GameUtil;

/// <summary>Callers of the file helpers see a code only, so the cause goes to the log.</summary>
internal static class FileFault
{
    public static int Report(Exception cause, int code, [CallerMemberName] string operation = "")
    {
        Log.Warning($"{operation} gave {code}: {cause.Message}");
        return code;
    }
}
