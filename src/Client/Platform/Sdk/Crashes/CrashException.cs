using Engine.Application;

namespace KXSDK.Extend.StageCrash;

/// <summary>An error as the native side records it.</summary>
public class CrashException(string name, string message, string? stackTrace) : Exception(message)
{
    /// <summary>Its kind: a type, or the head of a log line.</summary>
    public string Name { get; } = name;

    public string CustomStackTrace { get; } = stackTrace ?? "";

    /// <summary>A frame has "class", "method", "file", "line" and "symbol".</summary>
    public Dictionary<string, string>[] ParsedStackTrace { get; } = StackTraceParser.ParseStackTraceString(stackTrace ?? "");

    public static CrashException FromException(Exception exception) =>
        exception as CrashException ?? new(exception.GetType().Name, exception.Message, Log.StackTrace(exception));
}
