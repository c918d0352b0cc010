using Engine.Application;
using Engine.Scene;

/// <summary>Moves something of a widget between two values: by itself, or stepped by a <see cref="UIPlayTween"/>.</summary>
public abstract class UITweener : StageBehaviour
{
    private const float AtOnce = 1000;

    public EaseFunctions.Ease method;
    public Style style;
    /// <summary>Whether <see cref="animationCurve"/> shapes the way further.</summary>
    public bool useCurve;
    public Curve? animationCurve;
    public bool ignoreTimeScale;
    /// <summary>Seconds before the first step.</summary>
    public float delay;
    /// <summary>Seconds from end to end.</summary>
    public float duration = 1;
    /// <summary>Told at the end of a single run.</summary>
    public List<EventDelegate> onFinished = [];
    /// <summary>Whether somebody else calls <see cref="UpdateStep"/>.</summary>
    public bool customUpdate;

    private bool hasStarted;
    private float startTime;
    private float measuredDuration;
    // Its sign is the direction.
    private float sharePerSecond = AtOnce;
    private float factor;

    public enum Style
    {
        Once = 0,
        Loop = 1,
        PingPong = 2,
    }

    /// <summary>The one whose end is being told.</summary>
    public static UITweener? current { get; private set; }

    /// <summary>How far it is, 0 to 1.</summary>
    public float tweenFactor
    {
        get => factor;
        set => factor = Math.Clamp(value, 0, 1);
    }

    /// <summary>The change of the factor per second, below 0 on the way back.</summary>
    public float amountPerDelta
    {
        get
        {
            if (duration == 0)
                return AtOnce;
            if (measuredDuration != duration)
            {
                measuredDuration = duration;
                sharePerSecond = MathF.CopySign(1 / duration, sharePerSecond);
            }

            return sharePerSecond;
        }
    }

    /// <summary>Prepares the object's tweener of a kind for one run forward. Curve and time scale stay as they were.</summary>
    public static T? Begin<T>(SceneObject? go, float duration, float delay = 0) where T : UITweener
    {
        T? tween = ObjectCommon.GetOrAddComponent<T>(go);
        if (tween == null)
        {
            Log.Error($"Unable to add {typeof(T)} to {PathOf(go)}");
            return null;
        }

        tween.hasStarted = false;
        tween.factor = 0;
        tween.measuredDuration = duration;
        tween.duration = duration;
        tween.delay = delay;
        tween.sharePerSecond = duration > 0 ? 1 / duration : AtOnce;
        tween.style = Style.Once;
        tween.onFinished.Clear();
        tween.Enabled = true;
        return tween;
    }

    public void PlayForward() => Play(true);

    public void PlayReverse() => Play(false);

    /// <summary>Goes on in a direction.</summary>
    public void Play(bool forward)
    {
        float size = MathF.Abs(amountPerDelta);
        sharePerSecond = forward ? size : -size;
        if (!Enabled)
        {
            Enabled = true;
            hasStarted = false;
        }

        DoUpdate();
    }

    /// <summary>Runs in a direction from where that begins.</summary>
    public void RePlay(bool forward)
    {
        Play(forward);
        ResetToBeginning();
    }

    /// <summary>Goes back to where its direction begins.</summary>
    public void ResetToBeginning()
    {
        hasStarted = false;
        factor = Beginning();
        Sample(factor, false);
    }

    public void Stop2Begin()
    {
        factor = 0;
        Sample(0, false);
        Enabled = false;
    }

    public void Stop2End(bool callOnFinished)
    {
        factor = 1;
        bool tells = callOnFinished && style == Style.Once;
        Sample(1, tells);
        if (tells)
            TellEnd();
        Enabled = false;
    }

    /// <summary>Starts at a time with so many seconds already behind it.</summary>
    public void ResetDeltaTime(float delta, float time)
    {
        factor = Beginning();
        hasStarted = true;
        startTime = time;
        UpdateStep(MathF.Abs(delta), time);
    }

    /// <summary>Its own step in every frame.</summary>
    public void DoUpdate()
    {
        if (customUpdate)
            return;
        if (ignoreTimeScale)
            UpdateStep(RealTime.deltaTime, RealTime.time);
        else
            UpdateStep(Time.Delta, Time.Now);
    }

    public void UpdateStep(float delta, float time)
    {
        if (!hasStarted)
        {
            hasStarted = true;
            startTime = time + delay;
            delta = 0;
        }

        if (time < startTime)
            return;

        factor += duration == 0 ? 1 : delta * amountPerDelta;
        switch (style)
        {
            case Style.Loop when factor > 1:
                factor = Fraction(factor);
                break;
            case Style.PingPong when factor > 1:
                factor = 1 - Fraction(factor);
                sharePerSecond = -sharePerSecond;
                break;
            case Style.PingPong when factor < 0:
                factor = Fraction(-factor);
                sharePerSecond = -sharePerSecond;
                break;
            case Style.Once when duration == 0 || factor is > 1 or < 0:
                Finish(Math.Clamp(factor, 0, 1));
                return;
        }

        Sample(factor, false);
    }

    /// <summary>Shows how it looks at a factor.</summary>
    public void Sample(float factor, bool isFinished)
    {
        float value = EaseFunctions.GetEase(method)(Math.Clamp(factor, 0, 1));
        if (useCurve && animationCurve != null)
            value = animationCurve.At(value);
        OnUpdate(value, isFinished);
    }

    /// <summary>Tells only this one about the end.</summary>
    public void SetOnFinished(Action callback)
    {
        onFinished.Clear();
        onFinished.Add(new EventDelegate(callback));
    }

    /// <summary>Tells this one too, unless it is told already.</summary>
    public void AddOnFinished(Action callback) => AddOnFinished(new EventDelegate(callback));

    public void AddOnFinished(EventDelegate handler)
    {
        ArgumentNullException.ThrowIfNull(handler);
        if (!onFinished.Exists(other => other?.IsSameAs(handler) == true))
            onFinished.Add(handler);
    }

    public void RemoveOnFinished(Action callback) => Remove(onFinished.FindIndex(handler => handler?.Calls(callback) == true));

    public void RemoveOnFinished(EventDelegate handler)
    {
        ArgumentNullException.ThrowIfNull(handler);
        Remove(onFinished.FindIndex(other => other?.IsSameAs(handler) == true));
    }

    /// <summary>Takes what is shown now as the first value.</summary>
    public virtual void SetStartToCurrentValue() { }

    /// <summary>Takes what is shown now as the last value.</summary>
    public virtual void SetEndToCurrentValue() { }

    /// <summary>Forgets what was found out about its target.</summary>
    public virtual void EditorReset() { }

    /// <summary>Ends a run in its direction now, as if the time had come.</summary>
    internal void Finish() => Finish(amountPerDelta > 0 ? 1 : 0);

    /// <summary>Shows a value; curves may lead beyond 0 and 1.</summary>
    protected abstract void OnUpdate(float factor, bool isFinished);

    /// <summary>Without a duration it is at its end at once, and nobody is told.</summary>
    protected void SkipWithoutDuration()
    {
        if (duration > 0)
            return;
        Sample(1, true);
        Enabled = false;
    }

    protected override void OnStarted() => DoUpdate();

    protected override void OnFrame() => DoUpdate();

    protected override void OnDisabled() => hasStarted = false;

    private static float Fraction(float value) => value - MathF.Floor(value);

    private static string PathOf(SceneObject? go)
    {
        string path = go == null ? "" : go.Name;
        for (Transform? above = go?.Transform.Parent; above != null; above = above.Parent)
            path = above.Name + "\\" + path;
        return path;
    }

    private float Beginning() => amountPerDelta < 0 ? 1 : 0;

    private void Finish(float end)
    {
        factor = end;
        Sample(factor, true);
        Enabled = false;
        TellEnd();
    }

    private void Remove(int index)
    {
        if (index >= 0)
            onFinished.RemoveAt(index);
    }

    private void TellEnd()
    {
        UITweener? outer = current;
        current = this;
        // Handlers may remove themselves and others while they run.
        for (int i = 0; i < onFinished.Count;)
        {
            EventDelegate handler = onFinished[i];
            if (handler != null)
            {
                try
                {
                    handler.Execute();
                }
                catch (Exception e)
                {
                    Log.Exception(e.InnerException ?? e, this);
                }

                if (i >= onFinished.Count)
                    break;
                if (!ReferenceEquals(onFinished[i], handler))
                    continue;
                if (handler.oneShot)
                {
                    onFinished.RemoveAt(i);
                    continue;
                }
            }

            i++;
        }

        current = outer;
    }
}
