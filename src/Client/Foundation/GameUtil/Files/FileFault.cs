using System.Runtime.CompilerServices;
using Engine.Application;

namespace QUON.GameUtil;

/// <summary>Logs the exception behind an error code, since callers of the file helpers only see the code.</summary>
internal static class FileFault
{
    public static int Report(Exception cause, int code, [CallerMemberName] string operation = "")
    {
        Log.Warning($"{operation} returned {code}: {cause.Message}");
        return code;
    }
}
