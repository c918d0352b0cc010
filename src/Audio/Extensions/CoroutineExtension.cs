using System.Collections;

namespace Tovin.Extension;

public static class CoroutineExtension
{
    public static void SafeStopCoroutine(this StageBehaviour? component, Routine? routine) => component.OrNull()?.StopRoutine(routine);

    /// <summary>Replaces the coroutine in <paramref name="handle"/>. On a destroyed component it returns null and leaves the handle alone.</summary>
    public static Routine? StartCoroutineAndReassign(this StageBehaviour? component, IEnumerator enumerator, ref Routine? handle) =>
        component.OrNull()?.RestartRoutine(ref handle, enumerator);
}
