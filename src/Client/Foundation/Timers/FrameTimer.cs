using Engine.Application;

/// <summary>Invokes a callback on the main thread after a number of frames, counted from creation rather than from <see cref="Start"/>.</summary>
public sealed class FrameTimer : IDisposable, IManagedUpdate
{
    private Action? callback;
    private int duration;
    private int loop;
    private int targetFrame;
    // Whether the callback that runs has started the timer again.
    private bool isStartedAgain;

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
    }

    public void Start()
    {
        isStartedAgain = true;
        if (IsRunning)
            return;
        IsRunning = true;
        Updates.Add(this);
    }

    public void Stop()
    {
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
        isStartedAgain = false;
        if (loop > 0)
            loop--;
        callback?.Invoke();
        if (loop == 0 && !isStartedAgain)
            Stop();
        else
            targetFrame = Time.Frame + duration;
    }
}
