using Engine.Application;
using Engine.Scene;

/// <summary>Plays groups of tweeners forward or backward on one timeline, stepping them in place of their own updates.</summary>
public sealed class UIPlayTween : StageBehaviour
{
    private const float FarBehindTheEnd = 100000;

    public UITweenData[]? tweenData;
    public EPlayMode playMode = EPlayMode.None;
    public bool ignoreTimeScale;
    /// <summary>Whether <see cref="onFinished"/> is cleared when it is invoked.</summary>
    public bool deleteOnFinishedWhenCalled;
    /// <summary>Whether enabling the component rewinds the timeline.</summary>
    public bool resetIfEnabled = true;
    public UITweener.Style style;
    /// <summary>Invoked when a non-looping run ends; the argument is true if it ran forward.</summary>
    public Action<bool>? onFinished;

    private float time, total;
    private bool isPlaying;
    // Incremented by each command, so that a loop over the tweeners notices when one of their handlers has given the next one.
    private int commands;

    public enum Direction
    {
        Forward = 0,
        Reverse = 1,
    }

    public enum EPlayMode
    {
        None = 1,
        /// <summary>Plays forward whenever the component is enabled.</summary>
        EnableAutoPlay = 2,
    }

    public Direction playDirection { get; private set; }

    private bool HasGroups => tweenData is { Length: > 0 };

    public float GetCurTime() => time;

    /// <summary>Collects each group's tweeners from its target again and disables them; optionally rewinds.</summary>
    public void UpdateTweenList(bool reset)
    {
        foreach (UITweenData group in tweenData ?? [])
        {
            group.tweenList.Clear();
            if (group.tweenTarget == null)
                continue;
            group.tweenTarget.GetAllBelow(group.tweenList, inactive: true);
            for (int i = 0; i < group.tweenList.Count; i++)
                group.tweenList[i].Enabled = false;
        }

        if (!reset)
            return;
        TakeOver();
        Rewind();
        ForEach(0, static (_, tween, _, _) => ShowBegin(tween));
    }

    public void PlayForward(bool reset)
    {
        if (!HasGroups)
            return;
        if (reset && isPlaying && !GoToBegin() || isPlaying && playDirection == Direction.Forward)
            return;
        time = Math.Max(time, 0);
        Start(Direction.Forward);
        ForEach(0, static (self, tween, delay, _) =>
        {
            if (delay > self.time)
                PutToBegin(tween);
            else
                Resume(tween, forward: true, self.time - delay);
        });
    }

    public void PlayReverse(bool reset)
    {
        if (!HasGroups)
            return;
        if (reset && isPlaying && !GoToEnd() || isPlaying && playDirection == Direction.Reverse)
            return;
        time = Math.Min(time, total);
        Start(Direction.Reverse);
        ForEach(0, static (self, tween, delay, _) =>
        {
            float end = delay + tween.duration;
            if (delay > self.time)
                PutToBegin(tween);
            else if (self.time >= end)
                tween.Stop2End(callOnFinished: false);
            else
                Resume(tween, forward: false, end - self.time);
        });
    }

    /// <summary>Rewinds the timeline and stops.</summary>
    public void Reset2Forward()
    {
        if (!isPlaying && time == 0)
            return;
        Rewind();
        ForEach(0, static (_, tween, _, _) => ShowBegin(tween));
    }

    public void Stop2Begin() => GoToBegin();

    /// <summary>Jumps to the end and invokes the tweeners' handlers, then <see cref="onFinished"/> if asked to.</summary>
    public void Stop2End(bool callOnFinished)
    {
        if (GoToEnd() && callOnFinished)
            NotifyFinished(forward: false);
    }

    public void UpdateStep(float deltaTime)
    {
        if (!isPlaying || !HasGroups)
            return;
        bool isForward = playDirection == Direction.Forward;
        float before = time;
        time += isForward ? deltaTime : -deltaTime;
        bool isSameRun = isForward
            ? ForEach((before, deltaTime), static (self, tween, delay, step) => self.StepForward(tween, delay, step.before, step.deltaTime))
            : ForEach((before, deltaTime), static (self, tween, delay, step) => self.StepBackward(tween, delay + tween.duration, step.before, step.deltaTime));
        if (isSameRun && (isForward ? before < total && total <= time : before > 0 && time <= 0))
            ReachEnd(isForward);
    }

    protected override void OnCreated()
    {
        TakeOver();
        Rewind();
    }

    protected override void OnEnabled()
    {
        if (resetIfEnabled)
            Reset2Forward();
        if (playMode == EPlayMode.EnableAutoPlay)
            PlayForward(reset: false);
    }

    protected override void OnFrame() => UpdateStep(ignoreTimeScale ? Time.UnscaledDelta : Time.Delta);

    private static void ShowBegin(UITweener tween)
    {
        tween.tweenFactor = 0;
        tween.Sample(0, isFinished: false);
    }

    private static void PutToBegin(UITweener tween)
    {
        tween.Enabled = false;
        ShowBegin(tween);
    }

    /// <summary>Plays a tweener in a direction; one that was stopped starts with the given seconds already elapsed.</summary>
    private static void Resume(UITweener tween, bool forward, float passed)
    {
        bool wasRunning = tween.Enabled;
        tween.Play(forward);
        if (!wasRunning)
            tween.ResetDeltaTime(passed, 0);
    }

    /// <summary>
    /// Passes each tweener with its group's delay to an action. Ends early and returns false if game code that it runs gives the timeline another
    /// command or destroys it.
    /// </summary>
    private bool ForEach<TState>(TState state, Action<UIPlayTween, UITweener, float, TState> action)
    {
        int command = commands;
        foreach (UITweenData group in tweenData ?? [])
        {
            // Not foreach: a tweener's handler may call UpdateTweenList.
            for (int i = 0; i < group.tweenList.Count; i++)
            {
                UITweener tween = group.tweenList[i];
                if (tween == null)
                    continue;
                Callbacks.Run(action, (self: this, tween, group.delay, state), static (run, to) => run(to.self, to.tween, to.delay, to.state));
                if (commands != command || this == null)
                    return false;
            }
        }

        return true;
    }

    private bool GoToBegin()
    {
        Rewind();
        return ForEach(0, static (_, tween, _, _) => PutToBegin(tween));
    }

    private bool GoToEnd()
    {
        time = FarBehindTheEnd;
        isPlaying = false;
        commands++;
        return ForEach(0, static (_, tween, _, _) => tween.Stop2End(callOnFinished: true));
    }

    private void Start(Direction direction)
    {
        (isPlaying, playDirection) = (true, direction);
        commands++;
    }

    private void StepForward(UITweener tween, float start, float before, float delta)
    {
        if (time < start)
            return;
        if (start > before)
        {
            tween.Play(forward: true);
            tween.ResetDeltaTime(time - start, 0);
        }
        else if (tween.Enabled)
        {
            tween.UpdateStep(delta, 0);
        }
    }

    private void StepBackward(UITweener tween, float end, float before, float delta)
    {
        if (tween.Enabled)
        {
            tween.UpdateStep(delta, 0);
        }
        else if (time < end && end <= before)
        {
            tween.Play(forward: false);
            tween.ResetDeltaTime(end - time, 0);
        }
    }

    private void ReachEnd(bool forward)
    {
        // Rounding may have left tweeners just short of their end. Their handlers come first, and they would not restart in the next loop.
        if (!ForEach(0, static (_, tween, _, _) => FinishIfRunning(tween)))
            return;
        if (style == UITweener.Style.Once)
        {
            NotifyFinished(forward);
            return;
        }

        bool goesForward = forward;
        if (style == UITweener.Style.Loop)
        {
            Wrap();
            // Flip the direction, or the Play call below would return early as already playing.
            playDirection = forward ? Direction.Reverse : Direction.Forward;
        }
        else
        {
            goesForward = !forward;
        }

        if (goesForward)
            PlayForward(reset: false);
        else
            PlayReverse(reset: false);
    }

    private static void FinishIfRunning(UITweener tween)
    {
        if (tween.Enabled && tween.style == UITweener.Style.Once)
            tween.Finish();
    }

    /// <summary>Carries excess time into the next loop. Exactly the end wraps to the start, or the end would never be crossed again.</summary>
    private void Wrap()
    {
        if (total <= 0)
            return;
        while (time >= total)
            time -= total;
        while (time < 0 || time == 0 && playDirection == Direction.Reverse)
            time += total;
    }

    private void NotifyFinished(bool forward)
    {
        if (deleteOnFinishedWhenCalled)
            Callbacks.RunOnce(ref onFinished, forward);
        else
            Callbacks.Run(ref onFinished, forward);
    }

    private void Rewind()
    {
        time = 0;
        isPlaying = false;
        commands++;
    }

    /// <summary>Takes control of the tweeners, so that only the timeline steps them, and computes the total duration.</summary>
    private void TakeOver()
    {
        total = 0;
        foreach (UITweenData group in tweenData ?? [])
        {
            for (int i = 0; i < group.tweenList.Count; i++)
            {
                UITweener tween = group.tweenList[i];
                if (tween == null)
                    continue;
                tween.delay = 0;
                tween.tweenFactor = 0;
                tween.Enabled = false;
                tween.customUpdate = true;
                tween.style = UITweener.Style.Once;
                total = Math.Max(total, group.delay + tween.duration);
            }
        }
    }
}
