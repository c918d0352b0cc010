using System.Runtime.CompilerServices;

namespace Engine.Application;

/// <summary>An awaitable that resumes on the main thread or on the thread pool; see <see cref="Await"/>.</summary>
public readonly struct ThreadSwitch : ICriticalNotifyCompletion
{
    private readonly bool toMain;

    internal ThreadSwitch(bool toMain) => this.toMain = toMain;

    /// <summary>True if the caller is already on the target thread.</summary>
    public bool IsCompleted => toMain ? MainQueue.IsMainThread : !MainQueue.IsMainThread && Thread.CurrentThread.IsThreadPoolThread;

    /// <summary>Part of the await pattern: the struct is its own awaiter.</summary>
    public ThreadSwitch GetAwaiter() => this;

    /// <summary>Part of the await pattern; does nothing.</summary>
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
