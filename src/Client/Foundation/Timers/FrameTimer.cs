using Engine.Application;

/// <summary>Calls back after so many frames, counted from its making: once, several times or until it is stopped.</summary>
public sealed class FrameTimer : IDisposable, IManagedUpdate
{
    private Action? callback;
    private int duration;
    private int loop;
    private int targetFrame;

    private FrameTimer() { }

    public bool IsRunning { get; private set; }

    /// <summary>A timer that has not started yet. <paramref name="loop"/>: how often it fires, without end below 0.</summary>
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

    /// <summary>An error in the callback goes on to the caller, and the timer fires again in the next frame.</summary>
    public void ManagedUpdate()
    {
        if (!IsRunning || Time.Frame < targetFrame)
            return;
        callback?.Invoke();
        if (loop > 0)
            loop--;
        if (loop == 0)
            Stop();
        else
            targetFrame = Time.Frame + duration;
    }
}
