using System.Runtime.CompilerServices;

namespace Engine.Application;

/// <summary>A change of thread, to be awaited.</summary>
public readonly struct ThreadSwitch : ICriticalNotifyCompletion
{
    private readonly bool toMain;

    internal ThreadSwitch(bool toMain) => this.toMain = toMain;

    /// <summary>Whether the caller is there already.</summary>
    public bool IsCompleted => toMain ? MainQueue.IsMainThread : !MainQueue.IsMainThread && Thread.CurrentThread.IsThreadPoolThread;

    /// <summary>For the compiler: this awaits itself.</summary>
    public ThreadSwitch GetAwaiter() => this;

    /// <summary>For the compiler: there is no result.</summary>
    public void GetResult() { }

    /// <inheritdoc/>
    public void OnCompleted(Action continuation) => UnsafeOnCompleted(continuation);

    /// <inheritdoc/>
    public void UnsafeOnCompleted(Action continuation)
    {
        if (toMain)
            MainThread.Post(continuation);
        else
            ThreadPool.UnsafeQueueUserWorkItem(static work => work(), continuation, preferLocal: false);
    }
}
