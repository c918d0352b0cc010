using System.Runtime.ExceptionServices;

namespace Engine.Application;

/// <summary>
/// Lets a series of steps finish although one throws: <see cref="Keep"/> each exception and call <see cref="Throw"/> after the last step.
/// </summary>
public struct FirstError
{
    private ExceptionDispatchInfo? first;

    /// <summary>Keeps the first exception and logs further ones.</summary>
    public void Keep(Exception e)
    {
        if (first == null)
        {
            first = ExceptionDispatchInfo.Capture(e);
        }
        else
        {
            Log.Exception(e);
        }
    }

    /// <summary>Throws the kept exception with its original stack trace, if there is one.</summary>
    public readonly void Throw() => first?.Throw();
}
