using Engine.Scene;

/// <summary>Tweens the x of an object's local position.</summary>
public sealed class TweenerPositionX : AxisTweener<TweenerPositionX>
{
    protected override float Current
    {
        get => trans.LocalPosition.X;
        set => trans.LocalPosition = trans.LocalPosition with { X = value };
    }

    public static TweenerPositionX To(SceneObject obj, float duration, float to, Action? onFinish = null)
    {
        TweenerPositionX tween = AxisTweener<TweenerPositionX>.To(obj, duration, to);
        tween.mOnFinish = onFinish;
        return tween;
    }

    public static TweenerPositionX By(SceneObject obj, float duration, float by, Action? onFinish = null)
    {
        TweenerPositionX tween = AxisTweener<TweenerPositionX>.By(obj, duration, by);
        tween.mOnFinish = onFinish;
        return tween;
    }
}
