using Engine.Scene;

/// <summary>Tweens a transform property from one value to another.</summary>
/// <typeparam name="V">The type of the value.</typeparam>
/// <typeparam name="T">The concrete tweener type.</typeparam>
public abstract class TransformTweener<V, T> : TweenerBase where T : TransformTweener<V, T>
{
    public V from = default!;
    public V to = default!;

    /// <summary>The animated property.</summary>
    protected abstract V Current { get; set; }

    /// <summary>Tweens from the current value to the target, reusing the object's tweener of this type or adding one.</summary>
    public static T To(SceneObject obj, float duration, V to)
    {
        T tween = Prepare(obj, duration);
        tween.to = to;
        tween.SkipWithoutDuration();
        return tween;
    }

    /// <summary>Tweens from the current value by a relative amount, reusing the object's tweener of this type or adding one.</summary>
    public static T By(SceneObject obj, float duration, V by)
    {
        T tween = Prepare(obj, duration);
        tween.to = tween.Changed(tween.from, by);
        tween.SkipWithoutDuration();
        return tween;
    }

    protected abstract V Changed(V from, V by);

    protected abstract V Between(V from, V to, float progress);

    /// <summary>Called when a tween begins, before <see cref="Current"/> is read as its start value.</summary>
    protected virtual void Prepare() { }

    protected override void onProgress(float progress) => Current = Between(from, to, progress);

    private static T Prepare(SceneObject obj, float duration)
    {
        T tween = Begin<T>(obj, duration);
        tween.Prepare();
        tween.from = tween.Current;
        return tween;
    }
}
