using System.Runtime.ExceptionServices;

namespace Engine.Application;

/// <summary>For steps that may throw but must all run: the caller gets the first exception afterwards, and the others are logged.</summary>
public struct FirstError
{
    private ExceptionDispatchInfo? first;

    /// <summary>Runs a step and keeps what it throws. Pass a static lambda: the state parameter avoids a closure.</summary>
    public void Run<TState>(Action<TState> step, TState state)
    {
        try
        {
            step(state);
        }
        catch (Exception e) when (first == null)
        {
            first = ExceptionDispatchInfo.Capture(e);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    /// <summary>Throws the kept exception with its original stack trace, if there is one.</summary>
    public readonly void Throw() => first?.Throw();
}
