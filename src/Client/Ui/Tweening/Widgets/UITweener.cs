using Engine.Application;
using Engine.Scene;

/// <summary>Base class of the components that tween a widget's property, on their own or stepped by a <see cref="UIPlayTween"/>.</summary>
public abstract class UITweener : StageBehaviour
{
    private const float AtOnce = 1000;

    public EaseFunctions.Ease method;
    public Style style;
    /// <summary>Whether <see cref="animationCurve"/> is applied on top of the easing <see cref="method"/>.</summary>
    public bool useCurve;
    public Curve? animationCurve;
    public bool ignoreTimeScale;
    /// <summary>Seconds before the first step.</summary>
    public float delay;
    /// <summary>The seconds that one run takes.</summary>
    public float duration = 1;
    /// <summary>Invoked when a non-looping run ends, in order. Handlers that one of them adds wait for the next end; exceptions are logged.</summary>
    public List<EventDelegate> onFinished = [];
    /// <summary>If true, the tweener doesn't step itself and its owner calls <see cref="UpdateStep"/>.</summary>
    public bool customUpdate;

    private bool hasStarted;
    private float startTime;
    private float factor;
    private bool isReverse;

    public enum Style
    {
        Once = 0,
        Loop = 1,
        PingPong = 2,
    }

    /// <summary>The tweener whose <see cref="onFinished"/> handlers are running; otherwise null.</summary>
    public static UITweener? current { get; private set; }

    /// <summary>The normalized time before easing, 0 to 1.</summary>
    public float tweenFactor
    {
        get => factor;
        set => factor = Math.Clamp(value, 0, 1);
    }

    /// <summary>The change of <see cref="tweenFactor"/> per second; negative in reverse.</summary>
    public float amountPerDelta => duration == 0 ? AtOnce : MathF.CopySign(1 / duration, isReverse ? -1 : 1);

    /// <summary>
    /// Gets or adds the object's tweener of type T, clears its handlers and starts one forward run; easing and time scale settings are kept.
    /// Logs an error and returns null if the object is null or destroyed.
    /// </summary>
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
        tween.isReverse = false;
        tween.duration = duration;
        tween.delay = delay;
        tween.style = Style.Once;
        tween.onFinished.Clear();
        tween.Enabled = true;
        return tween;
    }

    public void PlayForward() => Play(forward: true);

    public void PlayReverse() => Play(forward: false);

    /// <summary>Plays from the current position in the given direction.</summary>
    public void Play(bool forward)
    {
        SetDirection(forward);
        DoUpdate();
    }

    /// <summary>Plays forward from the start, or in reverse from the end.</summary>
    public void RePlay(bool forward)
    {
        SetDirection(forward);
        ResetToBeginning();
    }

    /// <summary>Jumps to the start, or to the end if the direction is reverse.</summary>
    public void ResetToBeginning()
    {
        hasStarted = false;
        factor = Beginning();
        Sample(factor, isFinished: false);
    }

    public void Stop2Begin()
    {
        factor = 0;
        Sample(0, isFinished: false);
        Enabled = false;
    }

    public void Stop2End(bool callOnFinished)
    {
        if (callOnFinished && style == Style.Once)
        {
            Finish(1);
            return;
        }

        factor = 1;
        Sample(1, isFinished: false);
        Enabled = false;
    }

    /// <summary>Restarts in the current direction at <paramref name="time"/>, with <paramref name="delta"/> seconds already elapsed.</summary>
    public void ResetDeltaTime(float delta, float time)
    {
        factor = Beginning();
        hasStarted = true;
        startTime = time;
        UpdateStep(MathF.Abs(delta), time);
    }

    /// <summary>Steps the tweener by this frame's time, unless <see cref="customUpdate"/> is set.</summary>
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
                isReverse = !isReverse;
                break;
            case Style.PingPong when factor < 0:
                factor = Fraction(-factor);
                isReverse = !isReverse;
                break;
            case Style.Once when duration == 0 || factor is > 1 or < 0:
                Finish(Math.Clamp(factor, 0, 1));
                return;
        }

        Sample(factor, isFinished: false);
    }

    /// <summary>Eases a normalized time and applies the resulting value, without changing <see cref="tweenFactor"/>.</summary>
    public void Sample(float factor, bool isFinished)
    {
        float value = EaseFunctions.GetEase(method)(Math.Clamp(factor, 0, 1));
        if (useCurve && animationCurve != null)
            value = animationCurve.At(value);
        OnUpdate(value, isFinished);
    }

    /// <summary>Replaces all completion handlers with this callback.</summary>
    public void SetOnFinished(Action callback)
    {
        onFinished.Clear();
        onFinished.Add(new EventDelegate(callback));
    }

    /// <summary>Adds a completion callback, unless it is already registered.</summary>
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

    /// <summary>Uses the target's current value as the start value.</summary>
    public virtual void SetStartToCurrentValue() { }

    /// <summary>Uses the target's current value as the end value.</summary>
    public virtual void SetEndToCurrentValue() { }

    /// <summary>Discards what the tweener has cached about its target.</summary>
    public virtual void EditorReset() { }

    /// <summary>Jumps to the end of the current direction and invokes the completion handlers.</summary>
    internal void Finish() => Finish(amountPerDelta > 0 ? 1 : 0);

    /// <summary>Applies the eased factor, which may overshoot 0 and 1.</summary>
    protected abstract void OnUpdate(float factor, bool isFinished);

    /// <summary>If there is no duration, jumps to the end and disables the tweener without invoking the handlers.</summary>
    protected void SkipWithoutDuration()
    {
        if (duration > 0)
            return;
        Sample(1, isFinished: true);
        Enabled = false;
    }

    protected override void OnStarted() => DoUpdate();

    protected override void OnFrame() => DoUpdate();

    protected override void OnDisabled() => hasStarted = false;

    private static float Fraction(float value) => value - MathF.Floor(value);

    private static string PathOf(SceneObject? go)
    {
        if (go == null)
            return "";
        string path = go.Name;
        for (Transform? above = go.Transform.Parent; above != null; above = above.Parent)
            path = above.Name + "\\" + path;
        return path;
    }

    private float Beginning() => amountPerDelta < 0 ? 1 : 0;

    private void SetDirection(bool forward)
    {
        isReverse = !forward;
        if (Enabled)
            return;
        Enabled = true;
        hasStarted = false;
    }

    private void Finish(float end)
    {
        factor = end;
        Sample(end, isFinished: true);
        // Before the handlers, which may start the next run.
        Enabled = false;
        NotifyFinished();
    }

    private void Remove(int index)
    {
        if (index >= 0)
            onFinished.RemoveAt(index);
    }

    private void NotifyFinished()
    {
        current = this;
        foreach (EventDelegate handler in onFinished.ToArray())
        {
            if (handler == null || !onFinished.Contains(handler))
                continue;
            handler.Execute();
            if (handler.oneShot)
                onFinished.Remove(handler);
        }

        current = null;
    }
}
