using Engine.Application;

namespace Engine.Scene;

/// <summary>Resumes all coroutines in the order in which they were started.</summary>
internal sealed class RoutineRunner(Clocks clocks)
{
    private readonly List<Routine> routines = [];
    private int ends;

    public void Start(Routine routine)
    {
        routines.Add(routine);
        routine.Step(clocks, ends);
    }

    public void Run()
    {
        bool anyEnded = false;
        int count = routines.Count;
        for (int i = 0; i < count; i++)
        {
            Routine routine = routines[i];
            if (routine.IsRunning && routine.Frame != clocks.Frame && !routine.WaitsForEnd && routine.IsDue(clocks))
                routine.Step(clocks, ends);
            anyEnded |= !routine.IsRunning;
        }

        if (anyEnded)
            routines.RemoveAll(static routine => !routine.IsRunning);
    }

    /// <summary>Resumes the coroutines that are waiting for the end of the frame.</summary>
    public void RunEnd()
    {
        ends++;
        int count = routines.Count;
        for (int i = 0; i < count; i++)
        {
            Routine routine = routines[i];
            if (routine.IsRunning && routine.WaitsForEnd && routine.EndsSeen < ends)
                routine.Step(clocks, ends);
        }
    }
}
