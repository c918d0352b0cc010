using System.Collections;
using Engine.Application;

namespace Engine.Scene;

/// <summary>A handle to a coroutine started by a <see cref="StageBehaviour"/>.</summary>
public sealed class Routine
{
    private readonly StageBehaviour owner;
    private readonly IEnumerator root;
    private Stack<IEnumerator>? outer;
    private IEnumerator current;
    private object? wait;
    private double due;
    private Routine? previous, next;

    internal Routine(StageBehaviour owner, IEnumerator steps, string? method)
    {
        this.owner = owner;
        root = current = steps;
        Method = method;
        next = owner.FirstRoutine;
        if (next != null)
            next.previous = this;
        owner.FirstRoutine = this;
    }

    /// <summary>True until the coroutine finishes, throws or is stopped.</summary>
    public bool IsRunning { get; private set; } = true;

    internal string? Method { get; }

    /// <summary>The frame of the last yield; the coroutine resumes in a later one.</summary>
    internal int Frame { get; private set; }

    /// <summary>The number of end-of-frame passes at the last yield; an end-of-frame wait resumes in a later pass.</summary>
    internal int EndsSeen { get; private set; }

    internal bool WaitsForEnd => ReferenceEquals(wait, Wait.EndOfFrame);

    internal bool Runs(IEnumerator steps) => ReferenceEquals(root, steps);

    internal void Stop()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
        wait = null;
        if (previous != null)
            previous.next = next;
        else
            owner.FirstRoutine = next;
        if (next != null)
            next.previous = previous;
    }

    /// <summary>Stops the matching coroutines in the owner's linked list, starting with this one.</summary>
    internal void StopOwn(Func<Routine, bool> which)
    {
        for (Routine? routine = this, following; routine != null; routine = following)
        {
            following = routine.next;
            if (which(routine))
                routine.Stop();
        }
    }

    /// <summary>Whether the current wait is over. An exception from a wait predicate is logged and stops the coroutine.</summary>
    internal bool IsDue(Clocks clocks)
    {
        try
        {
            bool isOver = wait switch
            {
                Wait kept => kept.IsOver(clocks, due),
                Routine other => !other.IsRunning,
                Task task => task.IsCompleted,
                _ => true,
            };
            // The predicate may have stopped the coroutine.
            return isOver && IsRunning;
        }
        catch (Exception e)
        {
            Log.Exception(e, owner);
            Stop();
            return false;
        }
    }

    /// <summary>Runs the coroutine up to its next yield, entering nested enumerators on the way.</summary>
    internal void Step(Clocks clocks, int ends)
    {
        bool justEntered = false;
        wait = null;
        while (true)
        {
            bool more;
            object? yielded;
            try
            {
                more = current.MoveNext();
                yielded = more ? current.Current : null;
            }
            catch (Exception e)
            {
                Log.Exception(e, owner);
                Stop();
                return;
            }

            if (!IsRunning)
                return;
            if (more && yielded is IEnumerator inner)
            {
                (outer ??= new()).Push(current);
                current = inner;
                justEntered = true;
                continue;
            }

            if (!more)
            {
                if (outer is not { Count: > 0 })
                {
                    Stop();
                    return;
                }

                current = outer.Pop();
                // Yielding a nested enumerator costs a frame even if it finishes immediately.
                if (!justEntered)
                    continue;
            }

            wait = yielded;
            due = (yielded as Wait)?.DueFrom(clocks) ?? 0;
            (yielded as Task)?.Forget();
            Frame = clocks.Frame;
            EndsSeen = ends;
            return;
        }
    }
}
