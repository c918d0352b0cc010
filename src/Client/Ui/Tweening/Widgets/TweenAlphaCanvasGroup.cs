using Engine.Scene;
using Engine.Ui;

/// <summary>Tweens the alpha of a <see cref="GroupAlpha"/>.</summary>
public sealed class TweenAlphaCanvasGroup : ValueTweener<float>
{
    /// <summary>The group to fade; defaults to the one on the same object.</summary>
    public GroupAlpha? target;
    /// <summary>Whether the group's object is deactivated while its alpha is 0.</summary>
    public bool concealSelf;

    public TweenAlphaCanvasGroup() => from = to = 1;

    public override float value
    {
        get => Clamped(from, to, tweenFactor);
        set
        {
            target ??= SceneObject.Get<GroupAlpha>();
            if (target == null)
                return;
            target.Alpha = value;
            if (concealSelf)
                ObjectCommon.SetActive(target.SceneObject, value > 0);
        }
    }

    /// <summary>Fades from <see cref="ValueTweener{V}.from"/>, not from the current alpha: set it on the result.</summary>
    public static TweenAlphaCanvasGroup? Begin(SceneObject? go, float duration, float alpha) => Run<TweenAlphaCanvasGroup>(go, duration, alpha);

    protected override void OnUpdate(float factor, bool isFinished) => value = Clamped(from, to, factor);
}
