using System.Collections;

namespace Tovin.Extension;

/// <summary>Lets a plain object run coroutines on a component. Once the component is destroyed, every call does nothing.</summary>
public class CoroutineBehaviour(StageBehaviour? component)
{
    public Routine? StartCoroutine(IEnumerator routine) => component.CheckNull()?.StartRoutine(routine);

    public Routine? StartCoroutine(string methodName, object? argument = null) => component.CheckNull()?.StartRoutine(methodName, argument);

    public Routine? StartCoroutineAndReassign(IEnumerator enumerator, ref Routine? handle) => component.StartCoroutineAndReassign(enumerator, ref handle);

    public void StopCoroutine(IEnumerator routine) => component.CheckNull()?.StopRoutine(routine);

    public void StopCoroutine(Routine? routine) => component.SafeStopCoroutine(routine);

    public void StopCoroutine(string methodName) => component.CheckNull()?.StopRoutine(methodName);

    public void SafeStopCoroutine(Routine? routine) => StopCoroutine(routine);

    public void StopAllCoroutines() => component.CheckNull()?.StopAllRoutines();
}
