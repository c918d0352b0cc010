using System.Diagnostics;
using Engine.Application;

namespace QUON.Common;

/// <summary>Updates every started operation once per frame.</summary>
public static class OperationSystem
{
    private static readonly List<AsyncOperationBase> operations = new(1000);
    private static readonly List<AsyncOperationBase> started = new(1000);
    private static long updateStart;

    static OperationSystem() => App.Ended += DestroyAll;

    /// <summary>The time budget per frame in milliseconds. Operations that don't fit wait for a later frame.</summary>
    public static long MaxTimeSlice { get; set; } = long.MaxValue;

    /// <summary>True when this frame's time budget is used up.</summary>
    public static bool IsBusy => Stopwatch.GetElapsedTime(updateStart).TotalMilliseconds >= MaxTimeSlice;

    public static OperationSystemAgent? Agent { get; private set; }

    public static void Initialize(OperationSystemAgent agent) => Agent = agent;

    public static void StartOperation(AsyncOperationBase operation)
    {
        // Check Instance, not Agent: Agent stays null until the component's first frame, which would create duplicates.
        if (OperationSystemAgent.Instance == null)
            OperationSystemAgent.Create();
        started.Add(operation);
        operation.SetStart();
    }

    public static void StartOperation(string tagName, AsyncOperationBase operation)
    {
        operation.SetTagName(tagName);
        StartOperation(operation);
    }

    /// <summary>Aborts all operations with that tag; null aborts the untagged ones.</summary>
    public static void ClearOperation(string? tagName)
    {
        // Loops over a copy, because an abort handler may start other operations.
        foreach (AsyncOperationBase operation in started.Concat(operations).Where(each => each.TagName == tagName).ToArray())
            operation.SetAbort();
    }

    /// <summary>Updates the operations within the time budget. An exception propagates and skips the rest for this frame.</summary>
    public static void Update()
    {
        updateStart = Stopwatch.GetTimestamp();
        if (started.Count > 0)
            MergeStarted();

        for (int i = 0; i < operations.Count && !IsBusy; i++)
        {
            AsyncOperationBase operation = operations[i];
            if (operation.IsFinish)
                continue;
            if (!operation.IsDone)
                operation.InternalOnUpdate();
            if (operation.IsDone)
                operation.SetFinish();
        }

        operations.RemoveAll(static operation => operation.IsFinish);
    }

    /// <summary>Drops all operations without invoking their callbacks or completing their tasks.</summary>
    public static void DestroyAll()
    {
        Agent = null;
        operations.Clear();
        started.Clear();
        MaxTimeSlice = long.MaxValue;
    }

    private static void MergeStarted()
    {
        bool hasPriority = false;
        foreach (AsyncOperationBase operation in started)
            hasPriority |= operation.Priority > 0;
        operations.AddRange(started);
        started.Clear();
        if (hasPriority)
            operations.Sort();
    }
}
