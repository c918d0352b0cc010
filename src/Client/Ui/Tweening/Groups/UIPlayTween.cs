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

        if (reset)
            TakeOver(sample: true);
    }

    public void PlayForward(bool reset)
    {
        if (!HasGroups)
            return;
        if (reset && isPlaying)
            Stop2Begin();
        if (isPlaying && playDirection == Direction.Forward)
            return;
        time = Math.Max(time, 0);
        ForEach((tween, delay) =>
        {
            if (delay > time)
                PutToBegin(tween);
            else
                Resume(tween, forward: true, time - delay);
        });
        (isPlaying, playDirection) = (true, Direction.Forward);
    }

    public void PlayReverse(bool reset)
    {
        if (!HasGroups)
            return;
        if (reset && isPlaying)
            Stop2End(callOnFinished: false);
        if (isPlaying && playDirection == Direction.Reverse)
            return;
        time = Math.Min(time, total);
        ForEach((tween, delay) =>
        {
            float end = delay + tween.duration;
            if (delay > time)
                PutToBegin(tween);
            else if (time >= end)
                tween.Stop2End(callOnFinished: false);
            else
                Resume(tween, forward: false, end - time);
        });
        (isPlaying, playDirection) = (true, Direction.Reverse);
    }

    /// <summary>Rewinds the timeline and stops.</summary>
    public void Reset2Forward()
    {
        if (!isPlaying && time == 0)
            return;
        Rewind();
        ForEach(static (tween, _) => ShowBegin(tween));
    }

    public void Stop2Begin()
    {
        Rewind();
        ForEach(static (tween, _) => PutToBegin(tween));
    }

    /// <summary>Invokes <see cref="onFinished"/> if asked to, then jumps to the end and invokes the tweeners' handlers.</summary>
    public void Stop2End(bool callOnFinished)
    {
        if (callOnFinished)
            NotifyFinished(forward: false);
        time = FarBehindTheEnd;
        isPlaying = false;
        ForEach(static (tween, _) => tween.Stop2End(callOnFinished: true));
    }

    public void UpdateStep(float deltaTime)
    {
        if (!isPlaying || !HasGroups)
            return;
        float before = time;
        bool isForward = playDirection == Direction.Forward;
        time += isForward ? deltaTime : -deltaTime;
        foreach (UITweenData group in tweenData!)
        {
            // Not foreach: a tweener's handler may call UpdateTweenList.
            for (int i = 0; i < group.tweenList.Count; i++)
            {
                UITweener tween = group.tweenList[i];
                if (tween == null)
                    continue;
                if (isForward)
                    StepForward(tween, group.delay, before, deltaTime);
                else
                    StepBackward(tween, group.delay + tween.duration, before, deltaTime);
            }
        }

        if (isForward ? before < total && total <= time : before > 0 && time <= 0)
            ReachEnd(isForward);
    }

    protected override void OnCreated() => TakeOver(sample: false);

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

    /// <summary>Passes each tweener with its group's delay to an action.</summary>
    private void ForEach(Action<UITweener, float> action)
    {
        foreach (UITweenData group in tweenData ?? [])
        {
            for (int i = 0; i < group.tweenList.Count; i++)
            {
                if (group.tweenList[i] != null)
                    action(group.tweenList[i], group.delay);
            }
        }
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
        // Rounding may leave a tweener just short of its end. Then it would miss its handlers and the next loop.
        ForEach((tween, _) =>
        {
            // One that a handler has sent the other way is at its start.
            if (tween.Enabled && forward == (playDirection == Direction.Forward))
                tween.Finish();
        });
        if (style == UITweener.Style.Once)
        {
            NotifyFinished(forward);
            return;
        }

        // Carry excess time into the next loop.
        if (style == UITweener.Style.Loop)
            time = forward ? time % total : total + time % total;
        isPlaying = false;
        if (forward == (style == UITweener.Style.Loop))
            PlayForward(reset: false);
        else
            PlayReverse(reset: false);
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
    }

    /// <summary>Takes control of the tweeners, so that only the timeline steps them, computes the total duration and rewinds.</summary>
    private void TakeOver(bool sample)
    {
        Rewind();
        total = 0;
        ForEach((tween, delay) =>
        {
            tween.delay = 0;
            tween.tweenFactor = 0;
            tween.Enabled = false;
            tween.customUpdate = true;
            tween.style = UITweener.Style.Once;
            if (sample)
                tween.Sample(0, isFinished: false);
            total = Math.Max(total, delay + tween.duration);
        });
    }
}
