using Engine.Scene;

/// <summary>Tweens the y of an object's local position.</summary>
public sealed class TweenerPositionY : AxisTweener<TweenerPositionY>
{
    protected override float Current
    {
        get => trans.LocalPosition.Y;
        set => trans.LocalPosition = trans.LocalPosition with { Y = value };
    }

    public static TweenerPositionY To(SceneObject obj, float duration, float to, Action? onFinish = null)
    {
        TweenerPositionY tween = AxisTweener<TweenerPositionY>.To(obj, duration, to);
        tween.mOnFinish = onFinish;
        return tween;
    }

    public static TweenerPositionY By(SceneObject obj, float duration, float by, Action? onFinish = null)
    {
        TweenerPositionY tween = AxisTweener<TweenerPositionY>.By(obj, duration, by);
        tween.mOnFinish = onFinish;
        return tween;
    }
}
