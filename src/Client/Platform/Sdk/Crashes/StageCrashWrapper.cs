using Engine.Application;
using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Extend.StageCrash;

/// <summary>Reports unhandled exceptions and logged errors to the native crash reporter.</summary>
public static class StageCrashWrapper
{
    private static bool initialized;

    // Prevents endless recursion when recording an error logs another one.
    [ThreadStatic] private static bool isRecording;

    static StageCrashWrapper() => App.Ended += static () =>
    {
        AppDomain.CurrentDomain.UnhandledException -= HandleException;
        initialized = false;
    };

    /// <summary>Subscribes to unhandled exceptions and to the log. Further calls do nothing.</summary>
    public static void RegisterExceptionHandler()
    {
        if (initialized)
            return;
        AppDomain.CurrentDomain.UnhandledException += HandleException;
        Log.Written += static entry => HandleLog(entry.Text, entry.StackTrace, entry.Kind);
        initialized = true;
        Log.Info("Register Crashlytics exception handler in Stage " + App.EngineVersion);
    }

    /// <summary>Records an unhandled exception. Runs on the thread that threw it.</summary>
    public static void HandleException(object? sender, UnhandledExceptionEventArgs args)
    {
        if (args.ExceptionObject is Exception exception)
            RecordCustomException(CrashException.FromException(exception));
    }

    /// <summary>Records a log entry if it is an error or an exception.</summary>
    public static void HandleLog(string condition, string? stackTrace, LogKind type)
    {
        if (type is not (LogKind.Error or LogKind.Exception))
            return;
        if (string.IsNullOrEmpty(stackTrace))
            stackTrace = $"{type} >> {Time.UtcNow.ToLocalTime()} \n {condition} \n {Log.StackTrace()} \n";
        var (kind, reason) = GetMessageParts(condition);
        RecordCustomException(new CrashException(kind, reason, stackTrace));
    }

    /// <summary>Splits "NullReferenceException: text" into kind and reason. Without such a prefix, the kind is "Exception".</summary>
    public static (string Kind, string Reason) GetMessageParts(string message)
    {
        string[] parts = message.Split(':', 2);
        if (parts.Length == 2 && parts[0].Trim() is var kind && !kind.Contains(' '))
            return (kind, parts[1].Trim());
        return ("Exception", message);
    }

    /// <summary>Records an error that game code has constructed itself.</summary>
    public static void LogException(CrashException e) => RecordCustomException(e);

    /// <summary>Passes an error to the native crash reporter. Never throws.</summary>
    public static void RecordCustomException(CrashException exception)
    {
        if (isRecording)
            return;
        isRecording = true;
        try
        {
            KXInternal.Platform.RecordException(exception.Name, exception.Message, KXJson.Write(exception.ParsedStackTrace));
        }
        catch (Exception e)
        {
            Log.Warning($"Failed to pass {exception.Name} to the crash reporter: {e.Message}");
        }
        finally
        {
            isRecording = false;
        }
    }
}
