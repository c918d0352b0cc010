/*
 * Passes each message to the logger that was set, or to the engine's log if there is none. The
 * logger is dropped when the application ends.
 */
using Engine.Application;

namespace BrennAsset;

/// <summary>The log of the asset packages. Writes to the engine's log unless a <see cref="Logger"/> is set.</summary>
public static class BrennLogger
{
    static BrennLogger() => App.Ended += static () => Logger = null;

    public static ILogger? Logger { get; set; }

    public static void Log(string info)
    {
        // The pattern reads the property once, so the check and the call use the same logger. The
        // fallback needs its full name, as Log alone means this class's method.
        if (Logger is { } logger)
            logger.Log(info);
        else
            Engine.Application.Log.Info(info);
    }

    public static void Warning(string warning)
    {
        if (Logger is { } logger)
            logger.Warning(warning);
        else
            Engine.Application.Log.Warning(warning);
    }

    public static void Error(string error)
    {
        if (Logger is { } logger)
            logger.Error(error);
        else
            Engine.Application.Log.Error(error);
    }

    public static void Exception(Exception exception)
    {
        if (Logger is { } logger)
            logger.Exception(exception);
        else
            Engine.Application.Log.Exception(exception);
    }
}
