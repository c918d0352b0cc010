using System.Collections;

namespace Engine.Application;

/// <summary>Something on its way: a routine can yield it, a task can await it, a frame can look at it.</summary>
/// <typeparam name="T">What arrives.</typeparam>
public sealed class Loading<T> : IEnumerator, IDisposable
{
    private readonly TaskCompletionSource ended = new();
    private Action<T>? dropLate;
    private bool disposed;

    internal Loading(Action<T>? dropLate = null) => this.dropLate = dropLate;

    /// <summary>Whether it is over, well or not.</summary>
    public bool IsDone => ended.Task.IsCompleted;

    /// <summary>How far it is, from 0 to 1.</summary>
    public float Progress { get; internal set; }

    /// <summary>What arrived; null before, and when it failed.</summary>
    public T? Result { get; private set; }

    /// <summary>Why it failed, else empty.</summary>
    public string Error { get; private set; } = "";

    /// <summary>Ends with the loading and never fails: look at <see cref="Error"/>.</summary>
    public Task Task => ended.Task;

    object? IEnumerator.Current => null;

    /// <summary>Gives it up: a result that still comes is dropped.</summary>
    public void Dispose()
    {
        if (IsDone || disposed)
            return;
        disposed = true;
        Error = "Given up";
        ended.TrySetResult();
    }

    bool IEnumerator.MoveNext() => !IsDone;

    void IEnumerator.Reset() => throw new NotSupportedException();

    /// <summary>Whether nobody waits any more.</summary>
    internal bool IsGivenUp => disposed;

    /// <summary>Ends it; to be called on the main thread.</summary>
    internal void End(T? result, string error = "")
    {
        if (disposed)
        {
            if (result is not null)
                dropLate?.Invoke(result);
            return;
        }

        dropLate = null;
        Result = result;
        Error = error;
        Progress = 1;
        ended.TrySetResult();
    }
}
