using Engine.Application;
using Engine.Scene;

/// <summary>
/// Runs actions on the main thread after a delay or at intervals, in seconds or frames. Each method returns a task ID for <see cref="Remove"/>.
/// A repeat count of 0 repeats forever. The intervals fall behind the clock; those of a <see cref="Timer"/> don't.
/// </summary>
public static class TaskTimeManager
{
    private const byte POOL_MAX = 50;
    /// <summary>The repeat count of <see cref="Update"/> tasks.</summary>
    private const int Endless = -1;

    private static int uniqueId;
    private static Stack<Scheduler>? schedulerPool;
    private static List<Scheduler>? schedulerList;
    private static Dictionary<int, Scheduler>? schedulerHash;
    private static bool isInit;
    // The index of the running task, adjusted when a task at or before it is removed.
    private static int current;

    static TaskTimeManager() => App.Ended += static () =>
    {
        (uniqueId, isInit) = (0, false);
        schedulerPool = null;
        schedulerList = null;
        schedulerHash = null;
    };

    /// <summary>Must be called first; the other methods throw until then.</summary>
    public static void OnInit()
    {
        if (isInit)
            return;
        isInit = true;
        schedulerPool = new(POOL_MAX);
        schedulerList = [];
        schedulerHash = [];
        var runner = new SceneObject("#NewTimerManager#") { Layer = LayerUtils.UILayer };
        runner.Add<TimerManagerBehaviour>();
        runner.KeepAcrossScenes();
    }

    public static int IntervalTime(Action action, float interval) => Add(action, interval, 0, 0, 0, 0, ignoreTimeScale: false);

    public static int IntervalTime(Action action, float interval, bool ignoreTimeScale) => Add(action, interval, 0, 0, 0, 0, ignoreTimeScale);

    public static int IntervalTime(Action action, float interval, int repeatCount) => Add(action, interval, 0, repeatCount, 0, 0, ignoreTimeScale: false);

    public static int IntervalTime(Action action, float interval, float delayTime) => Add(action, interval, 0, 0, delayTime, 0, ignoreTimeScale: false);

    public static int IntervalTime(Action action, float interval, int repeatCount, bool ignoreTimeScale) =>
        Add(action, interval, 0, repeatCount, 0, 0, ignoreTimeScale);

    public static int IntervalTime(Action action, float interval, int repeatCount, float delayTime, bool ignoreTimeScale) =>
        Add(action, interval, 0, repeatCount, delayTime, 0, ignoreTimeScale);

    public static int IntervalFrame(Action action, int intervalFrame) => Add(action, 0, intervalFrame, 0, 0, 0, ignoreTimeScale: false);

    public static int IntervalFrame(Action action, int intervalFrame, int repeatCount) =>
        Add(action, 0, intervalFrame, repeatCount, 0, 0, ignoreTimeScale: false);

    public static int IntervalFrame(Action action, int intervalFrame, int repeatCount, int delayFrame) =>
        Add(action, 0, intervalFrame, repeatCount, 0, delayFrame, ignoreTimeScale: false);

    public static int DelayFrame(Action action) => DelayFrame(action, 1);

    public static int DelayFrame(Action action, int delayFrame) => Add(action, 0, delayFrame, 1, 0, 0, ignoreTimeScale: false);

    /// <summary>Runs the action once after a delay in seconds. With a delay of 0 it never runs: use <see cref="DelayFrame(Action)"/>.</summary>
    public static int DelayTime(Action action, float delayTime) => DelayTime(action, delayTime, ignoreTimeScale: false);

    /// <inheritdoc cref="DelayTime(Action, float)"/>
    public static int DelayTime(Action action, float delayTime, bool ignoreTimeScale) => Add(action, delayTime, 0, 1, 0, 0, ignoreTimeScale);

    /// <summary>Runs the action in every frame, starting with the next one.</summary>
    public static int Update(Action action) => Add(action, 0, 1, Endless, 0, 0, ignoreTimeScale: false);

    /// <summary>Cancels a task. False if it is unknown or has finished.</summary>
    public static bool Remove(int taskId)
    {
        if (!Require(schedulerHash).Remove(taskId, out Scheduler? task))
            return false;
        RemoveAt(schedulerList!.IndexOf(task));
        task.destroyed = true;
        task.action = null;
        if (schedulerPool!.Count < POOL_MAX)
            schedulerPool.Push(task);
        return true;
    }

    private static int Add(Action action, float intervalTime, int intervalFrame, int repeatCount, float delayTime, int delayFrame, bool ignoreTimeScale)
    {
        Scheduler task = Require(schedulerPool).TryPop(out Scheduler? free) ? free : new Scheduler();
        uniqueId = unchecked(Math.Max(uniqueId, 0) + 1);
        task.id = uniqueId;
        task.repeat = repeatCount;
        task.destroyed = false;
        task.intervalTime = intervalTime;
        task.intervalFrame = intervalFrame;
        task.nextExecTime = (ignoreTimeScale ? Time.UnscaledNow : Time.Now) + intervalTime + delayTime;
        task.nextExecFrame = Time.Frame + intervalFrame + delayFrame;
        task.ignoreTimeScale = ignoreTimeScale;
        task.action = action;
        schedulerList!.Add(task);
        schedulerHash!.Add(task.id, task);
        return task.id;
    }

    private static T Require<T>(T? collection) where T : class => collection ?? throw new InvalidOperationException("Call TaskTimeManager.OnInit first.");

    private static void RemoveAt(int index)
    {
        schedulerList!.RemoveAt(index);
        if (index <= current)
            current--;
    }

    /// <summary>The pooled record of one scheduled task.</summary>
    public class Scheduler
    {
        public int id;
        /// <summary>The runs left; 0 and -1 repeat forever.</summary>
        public int repeat;
        public bool destroyed;
        public float intervalTime;
        public int intervalFrame;
        public float nextExecTime;
        public int nextExecFrame;
        public bool ignoreTimeScale;
        public Action? action;
    }

    /// <summary>Runs the due tasks, once per frame.</summary>
    public class TimerManagerBehaviour : StageBehaviour
    {
        private int currentFrame;
        private float currentTimer, currentTimerOnTimeScale;

        protected override void OnFrame()
        {
            if (schedulerList is not { Count: > 0 } tasks)
                return;
            currentTimer = Time.UnscaledNow;
            currentTimerOnTimeScale = Time.Now;
            currentFrame = Time.Frame;
            for (current = 0; current < tasks.Count; current++)
            {
                Scheduler task = tasks[current];
                if (IsDue(task))
                    Run(task);
            }
        }

        private bool IsDue(Scheduler task) => task.intervalTime > 0
            ? TimeFor(task) >= task.nextExecTime
            : task.intervalFrame >= 1 && currentFrame >= task.nextExecFrame;

        private float TimeFor(Scheduler task) => task.ignoreTimeScale ? currentTimer : currentTimerOnTimeScale;

        private void Run(Scheduler task)
        {
            if (task.repeat > 0 && --task.repeat == 0)
                Finish(task);
            // The action may remove its own task, and a new task may then reuse this record.
            int id = task.id;
            try
            {
                task.action!();
            }
            catch (Exception e)
            {
                Log.Error(e.ToString());
            }

            if (!task.destroyed && task.id == id)
                SetNext(task);
        }

        private static void Finish(Scheduler task)
        {
            schedulerHash!.Remove(task.id);
            task.destroyed = true;
            RemoveAt(current);
        }

        private void SetNext(Scheduler task)
        {
            if (task.intervalTime > 0)
                task.nextExecTime = TimeFor(task) + task.intervalTime;
            else
                task.nextExecFrame = currentFrame + task.intervalFrame;
        }
    }
}
