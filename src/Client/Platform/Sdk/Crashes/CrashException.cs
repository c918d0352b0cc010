using Engine.Application;

namespace KXSDK.Extend.StageCrash;

/// <summary>An error in the form that the native crash reporter records.</summary>
public class CrashException(string name, string message, string? stackTrace) : Exception(message)
{
    /// <summary>The exception's type name, or the prefix of the log message.</summary>
    public string Name { get; } = name;

    public string CustomStackTrace { get; } = stackTrace ?? "";

    /// <summary>The stack frames, each with the keys "class", "method", "file", "line" and "symbol".</summary>
    public Dictionary<string, string>[] ParsedStackTrace { get; } = StackTraceParser.ParseStackTraceString(stackTrace ?? "");

    public static CrashException FromException(Exception exception) =>
        exception as CrashException ?? new(exception.GetType().Name, exception.Message, Log.StackTrace(exception));
}
