using System.Diagnostics;
using Engine.Application;

namespace QUON.Common;

/// <summary>Runs the started operations, each one step per frame.</summary>
public static class OperationSystem
{
    private static readonly List<AsyncOperationBase> operations = new(1000);
    private static readonly List<AsyncOperationBase> started = new(1000);
    private static Stopwatch? watch;
    private static long updateStart;

    static OperationSystem() => App.Ended += DestroyAll;

    /// <summary>The milliseconds that operations may take in a frame. Those left over wait for a later one.</summary>
    public static long MaxTimeSlice { get; set; } = long.MaxValue;

    /// <summary>Whether this frame's time is used up.</summary>
    public static bool IsBusy => MaxTimeSlice < long.MaxValue && watch != null && watch.ElapsedMilliseconds - updateStart >= MaxTimeSlice;

    public static OperationSystemAgent? Agent { get; private set; }

    public static void Initialize(OperationSystemAgent agent)
    {
        Agent = agent;
        watch = Stopwatch.StartNew();
    }

    public static void StartOperation(AsyncOperationBase operation)
    {
        // The runner gets its agent only when that starts: until then one is enough, too.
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

    /// <summary>Aborts a whole group.</summary>
    public static void ClearOperation(string? tagName)
    {
        Abort(started, tagName);
        Abort(operations, tagName);
    }

    /// <summary>One step of every operation, as far as the time allows. The first error ends it for this frame.</summary>
    public static void Update()
    {
        updateStart = watch?.ElapsedMilliseconds ?? 0;
        if (started.Count > 0)
            TakeStarted();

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

    /// <summary>Forgets all operations; nobody who waits for them is told.</summary>
    public static void DestroyAll()
    {
        Agent = null;
        operations.Clear();
        started.Clear();
        watch = null;
        updateStart = 0;
        MaxTimeSlice = long.MaxValue;
    }

    private static void TakeStarted()
    {
        bool ranked = false;
        foreach (AsyncOperationBase operation in started)
            ranked |= operation.Priority > 0;
        operations.AddRange(started);
        started.Clear();
        if (ranked)
            operations.Sort();
    }

    private static void Abort(List<AsyncOperationBase> from, string? tagName)
    {
        // What an abort starts in its turn stays.
        for (int i = 0, count = from.Count; i < count; i++)
        {
            if (from[i].TagName == tagName)
                from[i].SetAbort();
        }
    }
}
