using Engine.Application;

/// <summary>Invokes a callback on the main thread after an interval of game time, once or repeatedly. Its exceptions are logged.</summary>
public sealed class Timer : IDisposable, IManagedUpdate
{
    private static int lastId;

    private Action? callback;
    private float duration;
    // With a float, a timer of a day would be hours off.
    private double remainingTime;
    private int loop;
    private bool unscaled;
    // Whether the callback that runs has started the timer again.
    private bool isStartedAgain;

    static Timer() => App.Ended += static () => lastId = 0;

    private Timer() { }

    public int Id { get; private set; }

    public bool IsRunning { get; private set; }

    /// <summary>Creates a stopped timer that fires <paramref name="loop"/> times, or forever when that is negative. Null without a callback.</summary>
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

    /// <summary>Starts a one-shot timer; a duration of 0 fires in the next update. Stop the returned timer to cancel it.</summary>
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

    /// <summary>Starts or resumes the timer. <paramref name="resetTime"/> restarts it with an interval of one second.</summary>
    public void Start(bool resetTime = false)
    {
        isStartedAgain = true;
        if (IsRunning)
            return;
        IsRunning = true;
        if (resetTime)
            ResetTime();
        Updates.Add(this);
    }

    /// <summary>Restarts the interval with a new length in seconds; 0 keeps the current length.</summary>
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

    /// <summary>Invokes the callback now, without affecting the schedule.</summary>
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

        // Before the callback, which may set another interval or give the timer another task. The overshoot is carried over, so that the timer doesn't drift.
        remainingTime += duration;
        if (loop > 0)
            loop--;
        isStartedAgain = false;
        try
        {
            callback?.Invoke();
        }
        catch (Exception e)
        {
            Log.Error($"[Timer] callback throw exception: {e.Message}\n{e.StackTrace}");
        }

        if (loop == 0 && !isStartedAgain)
            Stop();
    }
}
