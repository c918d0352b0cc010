using System.Diagnostics;
using Engine.Application;

namespace Game.AOT;

/// <summary>Measures how long the start takes, and whatever stretch the game wants to know.</summary>
public static class PerformanceTime
{
    /// <summary>Takes the texts of a record.</summary>
    public static Action<string>? LogAction;

    private static readonly Stopwatch _stopwatch = new();
    private static long deltaTime, lastTime;
    private static float startLoadTime;

    static PerformanceTime() => App.Ended += static () =>
    {
        _stopwatch.Reset();
        (deltaTime, lastTime, startLoadTime, LogAction) = (0, 0, 0, null);
    };

    public static void Start() => _stopwatch.Start();

    /// <summary>The milliseconds since the start; the watch runs on.</summary>
    public static long Stop() => _stopwatch.ElapsedMilliseconds;

    /// <summary>The milliseconds since the last call.</summary>
    public static long GetElapsedTime()
    {
        deltaTime = _stopwatch.ElapsedMilliseconds - lastTime;
        lastTime = _stopwatch.ElapsedMilliseconds;
        return deltaTime;
    }

    public static void StartRecord()
    {
        GetElapsedTime();
        startLoadTime = Time.Real;
        LogAction?.Invoke("==========开始记录耗时==========");
    }

    /// <summary>The seconds since <see cref="StartRecord"/>.</summary>
    public static float EndRecord()
    {
        float seconds = Time.Real - startLoadTime;
        LogAction?.Invoke($"==========记录结束,总耗时:{seconds}============");
        return seconds;
    }

    /// <summary>One line for each step of the start.</summary>
    internal static void LogStep(string step) => Log.Info($"[Profiler]delta={GetElapsedTime()},Time={Time.Real} {step}");
}
