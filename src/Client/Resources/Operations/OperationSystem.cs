using System.Diagnostics;
using Engine.Application;

namespace BrennAsset;

/// <summary>Runs the operations of the asset packages, each one step per frame.</summary>
public static class OperationSystem
{
    private static readonly List<AsyncOperationBase> _operations = new(100);
    private static readonly List<AsyncOperationBase> _addList = new(100);
    private static readonly List<AsyncOperationBase> _removeList = new(100);
    private static Stopwatch? watch;
    private static long frameTime;

    static OperationSystem() => App.Ended += DestroyAll;

    /// <summary>The milliseconds that operations may take in a frame. Those left over wait for a later one.</summary>
    public static long MaxTimeSlice { get; set; } = long.MaxValue;

    /// <summary>Whether this frame's time is used up.</summary>
    public static bool IsBusy => MaxTimeSlice < long.MaxValue && watch != null && watch.ElapsedMilliseconds - frameTime >= MaxTimeSlice;

    public static void Initialize() => watch = Stopwatch.StartNew();

    /// <summary>Starts at once; the steps follow from the next update on.</summary>
    public static void StartOperation(AsyncOperationBase operation)
    {
        _addList.Add(operation);
        operation.Start();
    }

    public static void Update()
    {
        frameTime = watch?.ElapsedMilliseconds ?? 0;
        if (_addList.Count > 0)
        {
            _operations.AddRange(_addList);
            _addList.Clear();
        }

        try
        {
            for (int i = 0; i < _operations.Count && !IsBusy; i++)
            {
                AsyncOperationBase operation = _operations[i];
                operation.Update();
                if (!operation.IsDone)
                    continue;
                _removeList.Add(operation);
                operation.Finish();
            }
        }
        finally
        {
            // Also after an error: whoever stayed here would be finished twice.
            foreach (AsyncOperationBase operation in _removeList)
                _operations.Remove(operation);
            _removeList.Clear();
        }
    }

    /// <summary>Forgets all operations; nobody who waits for them is told.</summary>
    public static void DestroyAll()
    {
        _operations.Clear();
        _addList.Clear();
        _removeList.Clear();
        watch = null;
        frameTime = 0;
        MaxTimeSlice = long.MaxValue;
    }
}
