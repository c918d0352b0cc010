using System.Collections;

namespace Engine.Application;

/// <summary>An asynchronous load that completes on the main thread.</summary>
/// <remarks>Yield it from a coroutine, await its <see cref="Task"/> or poll <see cref="IsDone"/>.</remarks>
/// <typeparam name="T">The type of the result.</typeparam>
public sealed class Loading<T> : IEnumerator, IDisposable
{
    private readonly TaskCompletionSource completion = new();
    private Action<T>? discardLateResult;
    private bool disposed;

    internal Loading(Action<T>? discardLateResult = null) => this.discardLateResult = discardLateResult;

    /// <summary>True once the load has succeeded, failed or been cancelled.</summary>
    public bool IsDone => completion.Task.IsCompleted;

    /// <summary>Progress from 0 to 1.</summary>
    public float Progress { get; internal set; }

    /// <summary>The loaded value; null until the load is done, and after a failure.</summary>
    public T? Result { get; private set; }

    /// <summary>The error message if the load failed or was cancelled; otherwise empty.</summary>
    public string Error { get; private set; } = "";

    /// <summary>Completes when the load is done. It never faults: check <see cref="Error"/>.</summary>
    public Task Task => completion.Task;

    object? IEnumerator.Current => null;

    /// <summary>Cancels a pending load; a result that arrives later is discarded. Does not release the result of a finished load.</summary>
    public void Dispose()
    {
        if (IsDone || disposed)
            return;
        disposed = true;
        Error = "Cancelled";
        completion.TrySetResult();
    }

    bool IEnumerator.MoveNext() => !IsDone;

    void IEnumerator.Reset() => throw new NotSupportedException();

    /// <summary>True if the caller cancelled the load by disposing it.</summary>
    internal bool IsCancelled => disposed;

    /// <summary>Completes the load, or discards the result if the load was cancelled. Main thread only.</summary>
    internal void End(T? result, string error = "")
    {
        if (disposed)
        {
            if (result is not null)
                discardLateResult?.Invoke(result);
            return;
        }

        discardLateResult = null;
        Result = result;
        Error = error;
        Progress = 1;
        completion.TrySetResult();
    }
}
