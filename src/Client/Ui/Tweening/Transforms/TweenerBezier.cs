using Engine.Scene;

/// <summary>Moves an object's local position along a Bézier curve.</summary>
public sealed class TweenerBezier : TweenerBase
{
    public Bezier? bezier;

    public static TweenerBezier Move(SceneObject obj, float duration, Bezier bezier)
    {
        ArgumentNullException.ThrowIfNull(bezier);
        TweenerBezier tween = Begin<TweenerBezier>(obj, duration);
        tween.bezier = bezier;
        tween.SkipWithoutDuration();
        return tween;
    }

    protected override void onProgress(float progress)
    {
        if (bezier != null)
            trans.LocalPosition = bezier.getPointAt(progress);
    }
}
