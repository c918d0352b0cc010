using System.Diagnostics;
using Engine.Application;

namespace Game.AOT;

/// <summary>Times the startup steps, and any interval that the game wants to measure.</summary>
public static class PerformanceTime
{
    /// <summary>Receives the log lines of <see cref="StartRecord"/> and <see cref="EndRecord"/>.</summary>
    public static Action<string>? LogAction;

    private static readonly Stopwatch _stopwatch = new();
    private static long deltaTime, lastTime;
    private static float startLoadTime;

    static PerformanceTime() => App.Ended += static () =>
    {
        _stopwatch.Reset();
        deltaTime = 0;
        lastTime = 0;
        startLoadTime = 0;
        LogAction = null;
    };

    public static void Start() => _stopwatch.Start();

    /// <summary>Returns the milliseconds since <see cref="Start"/>. Despite the name, the stopwatch keeps running.</summary>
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
        Callbacks.Run(ref LogAction, "==========开始记录耗时==========");
    }

    /// <summary>The seconds since <see cref="StartRecord"/>.</summary>
    public static float EndRecord()
    {
        float seconds = Time.Real - startLoadTime;
        Callbacks.Run(ref LogAction, $"==========记录结束,总耗时:{seconds}============");
        return seconds;
    }

    /// <summary>Logs a startup step with the time since the previous one.</summary>
    internal static void LogStep(string step) => Log.Info($"[Profiler]delta={GetElapsedTime()},Time={Time.Real} {step}");
}
