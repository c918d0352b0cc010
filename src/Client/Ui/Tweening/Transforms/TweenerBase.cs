using Engine.Application;
using Engine.Scene;

/// <summary>Moves something of a transform from one value to another. An object has at most one of each kind.</summary>
public abstract class TweenerBase : StageBehaviour
{
    public LoopStyle loop;
    /// <summary>Seconds before the first step.</summary>
    public float delay;
    /// <summary>Seconds from end to end.</summary>
    public float duration = 1;
    /// <summary>Told at the end of a single run.</summary>
    public Action? mOnFinish;

    private bool hasStarted;
    private int starts;

    public enum LoopStyle
    {
        Once = 0,
        Loop = 1,
        PingPong = 2,
    }

    /// <summary>The one whose end is being told.</summary>
    public static TweenerBase? currentTween { get; private set; }

    /// <summary>The share of the time, 0 to 1; below 0 during the delay.</summary>
    public float progress { get; private set; }

    public bool Forward { get; private set; } = true;

    /// <summary>Since the last start, until the end of a single run.</summary>
    public bool IsPlaying { get; private set; }

    [Stored]
    public EaseFunctions.Ease ease { get; set; }

    public Transform trans => Transform;

    /// <summary>Starts the object's tweener of a kind anew. Delay, curve, direction and callback stay as they were.</summary>
    public static T Begin<T>(SceneObject obj, float duration) where T : TweenerBase
    {
        ArgumentNullException.ThrowIfNull(obj);
        T tween = ObjectCommon.GetOrAddComponent<T>(obj)!;
        tween.duration = duration;
        tween.loop = LoopStyle.Once;
        tween.Start();
        return tween;
    }

    /// <summary>Runs again in a direction, from the first value on.</summary>
    public static void RePlay<T>(T? tween, bool forward) where T : TweenerBase
    {
        if (tween == null)
            return;
        tween.Start();
        tween.Forward = forward;
        tween.onProgress(0);
    }

    /// <summary>Shows a share of the way, which curves may lead beyond 0 and 1.</summary>
    protected abstract void onProgress(float progress);

    /// <summary>Without a duration it is at its target at once.</summary>
    protected void SkipWithoutDuration()
    {
        if (duration > 0)
            return;
        onProgress(1);
        Enabled = false;
    }

    protected override void OnFrame()
    {
        float start = Forward ? 0 : 1;
        if (!hasStarted)
        {
            hasStarted = true;
            progress = delay > 0 ? -delay : start;
        }

        if (progress < 0)
        {
            progress += Time.Delta;
            if (progress < 0)
                return;
            progress = start;
        }

        if (duration <= 0)
        {
            Enabled = false;
            return;
        }

        float step = Time.Delta / duration;
        progress = Math.Clamp(Forward ? progress + step : progress - step, 0, 1);
        onProgress(EaseFunctions.GetEase(ease)(progress));
        if (Forward ? progress >= 1 : progress <= 0)
            ReachEnd();
    }

    private void Start()
    {
        starts++;
        hasStarted = false;
        Enabled = true;
        IsPlaying = true;
    }

    private void ReachEnd()
    {
        switch (loop)
        {
            case LoopStyle.PingPong:
                Forward = !Forward;
                break;
            case LoopStyle.Loop:
                progress = Forward ? 0 : 1;
                break;
            default:
                Finish();
                break;
        }
    }

    private void Finish()
    {
        int startsBefore = starts;
        Enabled = false;
        currentTween = this;
        try
        {
            mOnFinish?.Invoke();
        }
        finally
        {
            currentTween = null;
            // The callback may have started it anew.
            if (starts == startsBefore)
                IsPlaying = false;
        }
    }
}
