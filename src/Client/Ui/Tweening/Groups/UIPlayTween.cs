using Engine.Application;
using Engine.Scene;

/// <summary>Plays groups of tweeners on one timeline, forward and backward. It steps them itself.</summary>
public sealed class UIPlayTween : StageBehaviour
{
    private const float FarBehindTheEnd = 100000;

    public UITweenData[]? tweenData;
    public EPlayMode playMode = EPlayMode.None;
    public bool ignoreTimeScale;
    /// <summary>Whether <see cref="onFinished"/> is forgotten after its call.</summary>
    public bool deleteOnFinishedWhenCalled;
    /// <summary>Whether it is back at its start whenever it is switched on.</summary>
    public bool resetIfEnabled = true;
    public UITweener.Style style;
    /// <summary>Told the end of a single run, and whether that was the forward one.</summary>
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
        /// <summary>Plays forward whenever it is switched on.</summary>
        EnableAutoPlay = 2,
    }

    public Direction playDirection { get; private set; }

    private bool HasGroups => tweenData is { Length: > 0 };

    public float GetCurTime() => time;

    /// <summary>Looks for the tweeners of all groups anew.</summary>
    public void UpdateTweenList(bool reset)
    {
        foreach (UITweenData group in tweenData ?? [])
        {
            group.tweenList.Clear();
            if (group.tweenTarget == null)
                continue;
            group.tweenTarget.GetAllBelow(group.tweenList, inactive: true);
            foreach (UITweener tween in group.tweenList)
                tween.Enabled = false;
        }

        if (!reset)
            return;
        ResetTweens(true);
        Rewind();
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
        foreach (UITweenData group in tweenData!)
        {
            // By number: a handler may look for the tweeners anew.
            for (int i = 0; i < group.tweenList.Count; i++)
            {
                UITweener tween = group.tweenList[i];
                if (tween == null)
                    continue;
                if (group.delay > time)
                    PutToBegin(tween);
                else
                    GoOn(tween, true, time - group.delay);
            }
        }

        (isPlaying, playDirection) = (true, Direction.Forward);
    }

    public void PlayReverse(bool reset)
    {
        if (!HasGroups)
            return;
        if (reset && isPlaying)
            Stop2End(false);
        if (isPlaying && playDirection == Direction.Reverse)
            return;
        time = Math.Min(time, total);
        foreach (UITweenData group in tweenData!)
        {
            for (int i = 0; i < group.tweenList.Count; i++)
            {
                UITweener tween = group.tweenList[i];
                if (tween == null)
                    continue;
                float end = group.delay + tween.duration;
                if (group.delay > time)
                    PutToBegin(tween);
                else if (time >= end)
                    tween.Stop2End(false);
                else
                    GoOn(tween, false, end - time);
            }
        }

        (isPlaying, playDirection) = (true, Direction.Reverse);
    }

    /// <summary>Goes back to the start and stops there.</summary>
    public void Reset2Forward()
    {
        if (!isPlaying && time == 0)
            return;
        Rewind();
        foreach (UITweenData group in tweenData ?? [])
        {
            foreach (UITweener tween in group.tweenList)
            {
                if (tween != null)
                    ShowBegin(tween);
            }
        }
    }

    public void Stop2Begin()
    {
        Rewind();
        foreach (UITweenData group in tweenData ?? [])
        {
            foreach (UITweener tween in group.tweenList)
            {
                if (tween != null)
                    PutToBegin(tween);
            }
        }
    }

    public void Stop2End(bool callOnFinished)
    {
        if (callOnFinished)
            TellEnd(false);
        time = FarBehindTheEnd;
        isPlaying = false;
        foreach (UITweenData group in tweenData ?? [])
        {
            for (int i = 0; i < group.tweenList.Count; i++)
            {
                if (group.tweenList[i] != null)
                    group.tweenList[i].Stop2End(true);
            }
        }
    }

    public void UpdateStep(float deltaTime)
    {
        if (!isPlaying || !HasGroups)
            return;
        bool isForward = playDirection == Direction.Forward;
        float before = time;
        time += isForward ? deltaTime : -deltaTime;
        foreach (UITweenData group in tweenData!)
        {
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

        if (isPlaying && (isForward ? before < total && total <= time : before > 0 && time <= 0))
            ReachEnd(isForward);
    }

    protected override void OnCreated()
    {
        ResetTweens(false);
        Rewind();
    }

    protected override void OnEnabled()
    {
        if (resetIfEnabled)
            Reset2Forward();
        if (playMode == EPlayMode.EnableAutoPlay)
            PlayForward(false);
    }

    protected override void OnFrame() => UpdateStep(ignoreTimeScale ? Time.UnscaledDelta : Time.Delta);

    private static void ShowBegin(UITweener tween)
    {
        tween.tweenFactor = 0;
        tween.Sample(0, false);
    }

    private static void PutToBegin(UITweener tween)
    {
        ShowBegin(tween);
        tween.Enabled = false;
    }

    /// <summary>Sends a tweener on its way; one that stood still starts with so many seconds behind it.</summary>
    private static void GoOn(UITweener tween, bool forward, float passed)
    {
        bool wasRunning = tween.Enabled;
        tween.Play(forward);
        if (!wasRunning)
            tween.ResetDeltaTime(passed, 0);
    }

    private void StepForward(UITweener tween, float start, float before, float delta)
    {
        if (time < start)
            return;
        if (start > before)
        {
            tween.Play(true);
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
            tween.Play(false);
            tween.ResetDeltaTime(end - time, 0);
        }
    }

    private void ReachEnd(bool forward)
    {
        if (style == UITweener.Style.Once)
        {
            TellEnd(forward);
            return;
        }

        FinishRunning();
        if (!isPlaying)
            return;
        bool goesForward = forward;
        if (style == UITweener.Style.Loop)
        {
            Wrap();
            // Otherwise it would count as on its way already.
            playDirection = forward ? Direction.Reverse : Direction.Forward;
        }
        else
        {
            goesForward = !forward;
        }

        if (goesForward)
            PlayForward(false);
        else
            PlayReverse(false);
    }

    /// <summary>Rounding can leave a tweener a hair before its end. It would stand still in the next round.</summary>
    private void FinishRunning()
    {
        foreach (UITweenData group in tweenData!)
        {
            for (int i = 0; i < group.tweenList.Count; i++)
            {
                if (group.tweenList[i] != null && group.tweenList[i].Enabled)
                    group.tweenList[i].Finish();
            }
        }
    }

    /// <summary>What was too much counts for the next round. An end hit exactly is the next round's start, or it would never be passed again.</summary>
    private void Wrap()
    {
        if (total <= 0)
            return;
        while (time >= total)
            time -= total;
        while (time < 0 || time == 0 && playDirection == Direction.Reverse)
            time += total;
    }

    private void TellEnd(bool forward)
    {
        Action<bool>? told = onFinished;
        // First forgotten, then called: the callback may set the next one.
        if (deleteOnFinishedWhenCalled)
            onFinished = null;
        told?.Invoke(forward);
    }

    private void Rewind()
    {
        time = 0;
        isPlaying = false;
    }

    /// <summary>Takes the tweeners over: from now on only the timeline moves them.</summary>
    private void ResetTweens(bool showBegin)
    {
        total = 0;
        foreach (UITweenData group in tweenData ?? [])
        {
            foreach (UITweener tween in group.tweenList)
            {
                if (tween == null)
                    continue;
                tween.delay = 0;
                tween.tweenFactor = 0;
                tween.Enabled = false;
                tween.customUpdate = true;
                tween.style = UITweener.Style.Once;
                if (showBegin)
                    tween.Sample(0, false);
                total = Math.Max(total, group.delay + tween.duration);
            }
        }
    }
}
