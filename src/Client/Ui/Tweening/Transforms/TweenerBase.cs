using Engine.Application;
using Engine.Scene;

/// <summary>Base class of the components that tween a transform. An object has at most one of each type.</summary>
public abstract class TweenerBase : StageBehaviour
{
    public LoopStyle loop;
    /// <summary>Seconds before the first step.</summary>
    public float delay;
    /// <summary>The seconds that one run takes.</summary>
    public float duration = 1;
    /// <summary>Invoked when a non-looping run ends.</summary>
    public Action? mOnFinish;

    private bool hasStarted;

    public enum LoopStyle
    {
        Once = 0,
        Loop = 1,
        PingPong = 2,
    }

    /// <summary>The tweener whose <see cref="mOnFinish"/> is running; otherwise null.</summary>
    public static TweenerBase? currentTween { get; private set; }

    /// <summary>The normalized time, 0 to 1; negative during the delay.</summary>
    public float progress { get; private set; }

    public bool Forward { get; private set; } = true;

    /// <summary>True from the last start until a non-looping run ends.</summary>
    public bool IsPlaying { get; private set; }

    [Stored]
    public EaseFunctions.Ease ease { get; set; }

    public Transform trans => Transform;

    /// <summary>Gets or adds the object's tweener of type T and starts it forward, keeping its delay, ease and callback.</summary>
    public static T Begin<T>(SceneObject obj, float duration) where T : TweenerBase
    {
        T tween = ObjectCommon.GetOrAddComponent<T>(obj) ?? throw new ArgumentNullException(nameof(obj));
        tween.duration = duration;
        tween.loop = LoopStyle.Once;
        // A reversed one would jump to its target and return.
        tween.Forward = true;
        tween.Start();
        return tween;
    }

    /// <summary>Restarts a tweener in the given direction and applies its start value immediately.</summary>
    public static void RePlay<T>(T? tween, bool forward) where T : TweenerBase
    {
        if (tween == null)
            return;
        tween.Start();
        tween.Forward = forward;
        tween.onProgress(0);
    }

    /// <summary>Applies the eased progress, which may overshoot 0 and 1.</summary>
    protected abstract void onProgress(float progress);

    /// <summary>If there is no duration, jumps to the target and disables the tweener.</summary>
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
        Enabled = false;
        // Before the callback, which may start the next run.
        IsPlaying = false;
        currentTween = this;
        Callbacks.Run(ref mOnFinish);
        currentTween = null;
    }
}
