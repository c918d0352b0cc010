using Engine.Application;

/// <summary>Invokes a callback on the main thread after a number of frames, counted from creation rather than from <see cref="Start"/>.</summary>
public sealed class FrameTimer : IDisposable, IManagedUpdate
{
    private Action? callback;
    private int duration;
    private int loop;
    private int targetFrame;
    // Changes when the timer is started, stopped or reset, so that a firing notices that its callback did so.
    private int run;

    private FrameTimer() { }

    public bool IsRunning { get; private set; }

    /// <summary>Creates a stopped timer that fires <paramref name="loop"/> times, or forever when that is negative. Null without a callback.</summary>
    public static FrameTimer? New(Action? callback, int frameCount, int loop = 1)
    {
        if (callback == null)
        {
            Log.Error("【Error】callback is null");
            return null;
        }

        var timer = new FrameTimer();
        timer.Reset(callback, frameCount, loop);
        return timer;
    }

    public void Reset(Action? callback, int frameCount, int loop)
    {
        this.callback = callback;
        duration = frameCount;
        this.loop = loop;
        targetFrame = Time.Frame + frameCount;
        run++;
    }

    public void Start()
    {
        run++;
        if (IsRunning)
            return;
        IsRunning = true;
        Updates.Add(this);
    }

    public void Stop()
    {
        run++;
        IsRunning = false;
        Updates.Remove(this);
    }

    public void Dispose()
    {
        Stop();
        callback = null;
    }

    /// <summary>An exception from the callback propagates, and the timer fires again in the next frame.</summary>
    public void ManagedUpdate()
    {
        if (!IsRunning || Time.Frame < targetFrame)
            return;
        (int due, int left, int firing) = (targetFrame, loop, run);
        targetFrame = Time.Frame + duration;
        if (loop > 0)
            loop--;
        try
        {
            callback?.Invoke();
        }
        catch when (firing == run)
        {
            (targetFrame, loop) = (due, left);
            throw;
        }

        if (loop == 0 && firing == run)
        {
            targetFrame = due;
            Stop();
        }
    }
}
