using System.Runtime.ExceptionServices;

namespace GAS.General;

/// <summary>For steps that may throw but must all run: the caller gets the first exception afterwards, and the others are logged.</summary>
internal struct FirstError
{
    private ExceptionDispatchInfo? first;

    /// <summary>Runs a step and keeps what it throws. Pass a static lambda: the state parameter avoids a closure.</summary>
    public void Run<TState>(Action<TState> step, TState state)
    {
        try
        {
            step(state);
        }
        catch (Exception e)
        {
            Add(e);
        }
    }

    public void Add(Exception error)
    {
        if (first == null)
            first = ExceptionDispatchInfo.Capture(error);
        else
            Log.Exception(error);
    }

    public readonly void Throw() => first?.Throw();
}
