using System.Collections;
using Engine.Application;

namespace Engine.Scene;

/// <summary>Steps of a component that run over several frames.</summary>
public sealed class Routine
{
    private readonly StageBehaviour owner;
    private readonly IEnumerator root;
    private Stack<IEnumerator>? outer;
    private IEnumerator current;
    private object? wait;
    private double due;
    private Routine? next;

    internal Routine(StageBehaviour owner, IEnumerator steps, string? method)
    {
        this.owner = owner;
        root = current = steps;
        Method = method;
        next = owner.FirstRoutine;
        owner.FirstRoutine = this;
    }

    /// <summary>Whether steps are left.</summary>
    public bool IsRunning { get; private set; } = true;

    internal string? Method { get; }

    /// <summary>The frame of its last yield: it goes on in a later one.</summary>
    internal int Frame { get; private set; }

    /// <summary>How many frame ends there had been when it began to wait for the next one.</summary>
    internal int EndsSeen { get; private set; }

    internal bool WaitsForEnd => ReferenceEquals(wait, Wait.EndOfFrame);

    internal bool Runs(IEnumerator steps) => ReferenceEquals(root, steps);

    internal void Stop()
    {
        if (!IsRunning)
            return;
        IsRunning = false;
        wait = null;
        if (ReferenceEquals(owner.FirstRoutine, this))
        {
            owner.FirstRoutine = next;
            return;
        }

        for (Routine? other = owner.FirstRoutine; other != null; other = other.next)
        {
            if (ReferenceEquals(other.next, this))
            {
                other.next = next;
                return;
            }
        }
    }

    /// <summary>Stops those of the same component, from this one on, that match.</summary>
    internal void StopOwn(Func<Routine, bool> which)
    {
        for (Routine? routine = this, following; routine != null; routine = following)
        {
            following = routine.next;
            if (which(routine))
                routine.Stop();
        }
    }

    /// <summary>Whether it goes on: what it waits for is over. An error in a test ends the routine.</summary>
    internal bool IsDue(Clocks clocks)
    {
        try
        {
            bool isOver = wait switch
            {
                Wait kept => kept.IsOver(clocks, due),
                Routine other => !other.IsRunning,
                _ => true,
            };
            // The test may have stopped it.
            return isOver && IsRunning;
        }
        catch (Exception e)
        {
            Log.Exception(e, owner);
            Stop();
            return false;
        }
    }

    /// <summary>Runs to the next yield.</summary>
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
                // Steps that were over at once still cost the frame of their yield.
                if (!justEntered)
                    continue;
            }

            wait = yielded;
            due = (yielded as Wait)?.DueFrom(clocks) ?? 0;
            Frame = clocks.Frame;
            EndsSeen = ends;
            return;
        }
    }
}
