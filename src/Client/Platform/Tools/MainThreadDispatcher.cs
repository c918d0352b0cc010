using System.Collections.Concurrent;
using Engine.Application;
using Engine.Scene;

namespace Open.Tools.Manager;

/// <summary>Runs actions queued by native threads on the main thread.</summary>
public class MainThreadDispatcher : StageBehaviour
{
    private const string ObjectName = "ToolsSDK";

    private static readonly ConcurrentQueue<Action> Actions = new();
    private static bool initialized;

    static MainThreadDispatcher() => App.Ended += static () =>
    {
        Actions.Clear();
        initialized = false;
    };

    /// <summary>Creates the scene object that runs the queue, unless it already exists.</summary>
    public static void Init()
    {
        if (initialized)
            return;
        if (SceneObject.Find(ObjectName) == null)
        {
            var holder = new SceneObject(ObjectName);
            holder.Add<MainThreadDispatcher>();
            holder.KeepAcrossScenes();
        }

        initialized = true;
    }

    /// <summary>Runs an action on the main thread, at the latest in the next frame; callable from any thread.</summary>
    public static void Enqueue(Action? action)
    {
        if (action != null)
            Actions.Enqueue(action);
    }

    protected override void OnFrame()
    {
        // Actions queued meanwhile wait for the next frame: one that requeues itself would block this frame forever.
        for (int left = Actions.Count; left > 0 && Actions.TryDequeue(out Action? action); left--)
            action();
    }
}
