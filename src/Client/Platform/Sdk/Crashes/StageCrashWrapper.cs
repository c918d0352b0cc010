using Engine.Application;
using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Extend.StageCrash;

/// <summary>Tells the native side of every error that nobody caught and of every one in the log.</summary>
public static class StageCrashWrapper
{
    private static bool initialized;

    // An error while one is recorded would be recorded too, and so on.
    [ThreadStatic] private static bool isRecording;

    static StageCrashWrapper() => App.Ended += static () =>
    {
        AppDomain.CurrentDomain.UnhandledException -= HandleException;
        initialized = false;
    };

    /// <summary>Begins to listen; once is enough.</summary>
    public static void RegisterExceptionHandler()
    {
        if (initialized)
            return;
        AppDomain.CurrentDomain.UnhandledException += HandleException;
        Log.Written += static entry => HandleLog(entry.Text, entry.StackTrace, entry.Kind);
        initialized = true;
        Log.Info("Register Crashlytics exception handler in Stage " + App.EngineVersion);
    }

    /// <summary>Takes an error that nobody caught, on the thread where it happened.</summary>
    public static void HandleException(object? sender, UnhandledExceptionEventArgs args)
    {
        if (args.ExceptionObject is Exception exception)
            RecordCustomException(CrashException.FromException(exception));
    }

    /// <summary>Takes a log entry.</summary>
    public static void HandleLog(string condition, string? stackTrace, LogKind type)
    {
        if (type is not (LogKind.Error or LogKind.Exception))
            return;
        if (string.IsNullOrEmpty(stackTrace))
            stackTrace = $"{type} >> {Time.UtcNow.ToLocalTime()} \n {condition} \n {Log.StackTrace()} \n";
        var (kind, reason) = GetMessageParts(condition);
        RecordCustomException(new CrashException(kind, reason, stackTrace));
    }

    /// <summary>Splits "NullReferenceException: text" into kind and reason. Where no kind stands in front, it is "Exception".</summary>
    public static (string Kind, string Reason) GetMessageParts(string message)
    {
        string[] parts = message.Split(':', 2);
        if (parts.Length == 2 && parts[0].Trim() is var kind && !kind.Contains(' '))
            return (kind, parts[1].Trim());
        return ("Exception", message);
    }

    /// <summary>For errors that the game makes itself.</summary>
    public static void LogException(CrashException e) => RecordCustomException(e);

    /// <summary>Hands one error to the native side; never fails.</summary>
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
            Log.Warning($"An error could not be recorded, {exception.Name}: {e.Message}");
        }
        finally
        {
            isRecording = false;
        }
    }
}
