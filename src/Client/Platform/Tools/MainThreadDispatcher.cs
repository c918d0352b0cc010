using System.Collections.Concurrent;
using Engine.Application;
using Engine.Scene;

namespace Open.Tools.Manager;

/// <summary>Runs on the main thread what the native tools tell on theirs.</summary>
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

    /// <summary>Makes sure that the object which runs the actions is there.</summary>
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

    /// <summary>Runs an action in the next frame; callable from any thread.</summary>
    public static void Enqueue(Action? action)
    {
        if (action != null)
            Actions.Enqueue(action);
    }

    protected override void OnFrame()
    {
        while (Actions.TryDequeue(out Action? action))
            action();
    }
}
