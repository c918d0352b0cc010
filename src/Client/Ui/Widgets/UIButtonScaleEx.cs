using Engine.Scene;
using Engine.Tweening;
using Engine.Ui;

/// <summary>Makes a button smaller while it is pressed, and wobbles its scale when it is released.</summary>
public class UIButtonScaleEx : StageBehaviour, IPointerPress
{
    /// <summary>The transform to scale; if null, the component does nothing.</summary>
    public Transform? tweenTarget;
    public float pressed = 0.9f;
    public float duration = 0.1f;
    public float punch = 0.2f;
    public float punchDuration = 0.5f;
    public int punchVibrato = 6;
    public float punchElasticity = 1;

    private Tween? tweener, tweenerBack;

    public void PointerPressed(PointerEvent e) => Change(tweenerBack, tweener);

    public void PointerReleased(PointerEvent e) => Change(tweener, tweenerBack);

    protected override void OnStarted()
    {
        if (tweenTarget == null)
            return;
        tweener = Tween.Scale(tweenTarget, new(pressed), duration);
        tweenerBack = Tween.PunchScale(tweenTarget, new(pressed * punch), punchDuration, punchVibrato, punchElasticity);
        tweener.KeepAtEnd = tweenerBack.KeepAtEnd = tweener.Unscaled = tweenerBack.Unscaled = true;
        tweener.Pause();
        tweenerBack.Pause();
    }

    protected override void OnDisabled() => Change(tweener, tweenerBack);

    protected override void OnDestroyed()
    {
        tweener?.Kill();
        tweenerBack?.Kill();
    }

    /// <summary>Pauses one tween, resets the scale and restarts the other. Does nothing before OnStarted has created them.</summary>
    private void Change(Tween? from, Tween? to)
    {
        if (tweenTarget == null || from == null || to == null)
            return;
        from.Pause();
        tweenTarget.LocalScale = Vector3.One;
        to.Restart();
    }
}
