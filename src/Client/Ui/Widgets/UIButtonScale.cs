using Engine.Scene;
using Engine.Tweening;
using Engine.Ui;

/// <summary>Makes a button smaller while it is pressed.</summary>
public class UIButtonScale : StageBehaviour, IPointerPress
{
    /// <summary>The transform to scale; defaults to this object's.</summary>
    public Transform? tweenTarget;
    public float pressed = 0.9f;
    public float duration = 0.1f;

    private Tween? tween;

    public void PointerPressed(PointerEvent e)
    {
        // While the button itself pops up, it hasn't the size yet to which it must return. One that pulses has.
        if (tweenTarget.OrNull()?.SceneObject.Get<TweenScale>() is not { Enabled: true, style: UITweener.Style.Once })
            tween?.PlayForward();
    }

    public void PointerReleased(PointerEvent e) => tween?.PlayBackward();

    protected override void OnStarted()
    {
        if (tweenTarget == null)
            tweenTarget = Transform;
        tween = Tween.Scale(tweenTarget, new(pressed), duration);
        tween.KeepAtEnd = tween.Unscaled = true;
        tween.Pause();
    }

    /// <summary>A hidden button doesn't receive the release event.</summary>
    protected override void OnDisabled() => tween?.PlayBackward();

    protected override void OnDestroyed() => tween?.Kill();
}
