/*
 * Forwards coroutine calls to one component, checking it with OrNull on each call, so that a start
 * on a missing component returns null and a stop is skipped.
 */
using System.Collections;

namespace Tovin.Extension;

/// <summary>Lets a plain object run coroutines on a component. Once the component is destroyed, every call does nothing.</summary>
public class CoroutineBehaviour(StageBehaviour? component)
{
    public Routine? StartCoroutine(IEnumerator routine) => component.OrNull()?.StartRoutine(routine);

    public Routine? StartCoroutine(string methodName, object? argument = null) => component.OrNull()?.StartRoutine(methodName, argument);

    /// <summary>
    /// Restarts the routine held in the handle; without a live component the handle keeps its old
    /// value.
    /// </summary>
    public Routine? StartCoroutineAndReassign(IEnumerator enumerator, ref Routine? handle) => component.StartCoroutineAndReassign(enumerator, ref handle);

    public void StopCoroutine(IEnumerator routine) => component.OrNull()?.StopRoutine(routine);

    /// <summary>
    /// Needs no OrNull here, since the extension method makes that check itself.
    /// </summary>
    public void StopCoroutine(Routine? routine) => component.SafeStopCoroutine(routine);

    public void StopCoroutine(string methodName) => component.OrNull()?.StopRoutine(methodName);

    public void SafeStopCoroutine(Routine? routine) => StopCoroutine(routine);

    public void StopAllCoroutines() => component.OrNull()?.StopAllRoutines();
}
