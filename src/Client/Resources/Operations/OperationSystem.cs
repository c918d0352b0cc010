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

    /// <summary>The time budget per frame in milliseconds. Once it is used up, the remaining operations wait for a later frame.</summary>
    public static long MaxTimeSlice { get; set; } = long.MaxValue;

    /// <summary>True once this frame's time slice is used up.</summary>
    public static bool IsBusy => MaxTimeSlice < long.MaxValue && watch != null && watch.ElapsedMilliseconds - frameTime >= MaxTimeSlice;

    public static void Initialize() => watch = Stopwatch.StartNew();

    /// <summary>Starts the operation immediately; its first update comes with the next <see cref="Update"/>.</summary>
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
            // Remove them even after an exception, or they would be finished twice.
            foreach (AsyncOperationBase operation in _removeList)
                _operations.Remove(operation);
            _removeList.Clear();
        }
    }

    /// <summary>Drops all operations without invoking their callbacks.</summary>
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
