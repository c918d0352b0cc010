using Engine.Application;

/// <summary>Calls back after so many seconds of the game: once, several times or until it is stopped.</summary>
public sealed class Timer : IDisposable, IManagedUpdate
{
    private static int lastId;

    private Action? callback;
    private float duration;
    private float remainingTime;
    private int loop;
    private bool unscaled;

    static Timer() => App.Ended += static () => lastId = 0;

    private Timer() { }

    public int Id { get; private set; }

    public bool IsRunning { get; private set; }

    /// <summary>A timer that has not started yet. <paramref name="loop"/>: how often it fires, without end below 0.</summary>
    public static Timer? New(Action? callback, float duration, int loop = 1, bool unscaled = false)
    {
        if (callback == null)
        {
            Log.Error("【Error】callback is null");
            return null;
        }

        var timer = new Timer { Id = ++lastId };
        timer.Reset(callback, duration, loop, unscaled);
        return timer;
    }

    /// <summary>Calls once after a delay, without one in the next update.</summary>
    public static Timer DelayCall(Action? callback, float duration = 0, bool unscaled = false)
    {
        Timer timer = New(callback ?? (static () => { }), duration, 1, unscaled)!;
        timer.Start();
        return timer;
    }

    public void Reset(Action? callback, float duration, int loop = 1, bool unscaled = false)
    {
        this.callback = callback;
        this.duration = duration;
        remainingTime = duration;
        this.loop = loop;
        this.unscaled = unscaled;
    }

    /// <summary>Starts, or goes on after a stop. With <paramref name="resetTime"/> the timer runs for one second.</summary>
    public void Start(bool resetTime = false)
    {
        if (IsRunning)
            return;
        IsRunning = true;
        if (resetTime)
            ResetTime();
        Updates.Add(this);
    }

    /// <summary>Begins a new period; 0 keeps its length.</summary>
    public void ResetTime(float _duration = 1)
    {
        if (_duration > 0)
            duration = _duration;
        if (duration > 0)
            remainingTime = duration;
    }

    public void Stop()
    {
        IsRunning = false;
        Updates.Remove(this);
    }

    /// <summary>Calls back now, beside the regular calls.</summary>
    public void Step() => callback?.Invoke();

    public void Dispose()
    {
        Stop();
        callback = null;
    }

    public void ManagedUpdate()
    {
        if (!IsRunning)
            return;
        remainingTime -= unscaled ? Time.UnscaledDelta : Time.Delta;
        if (remainingTime > 0)
            return;

        try
        {
            callback?.Invoke();
        }
        catch (Exception e)
        {
            Log.Error($"[Timer] callback throw exception: {e.Message}\n{e.StackTrace}");
        }

        // What the frame took too long is kept, so that the average period is right.
        if (loop != 0)
            remainingTime += duration;
        if (loop > 0)
            loop--;
        if (loop == 0)
            Stop();
    }
}
