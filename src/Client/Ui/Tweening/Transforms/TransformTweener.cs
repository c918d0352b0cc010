using Engine.Scene;

/// <summary>A tweener between two values of one kind.</summary>
/// <typeparam name="V">The kind of value.</typeparam>
/// <typeparam name="T">The tweener itself.</typeparam>
public abstract class TransformTweener<V, T> : TweenerBase where T : TransformTweener<V, T>
{
    public V from = default!;
    public V to = default!;

    /// <summary>What is animated.</summary>
    protected abstract V Current { get; set; }

    /// <summary>Goes from the present value to another one.</summary>
    public static T To(SceneObject obj, float duration, V to)
    {
        T tween = Prepare(obj, duration);
        tween.to = to;
        tween.SkipWithoutDuration();
        return tween;
    }

    /// <summary>Changes the present value by so much.</summary>
    public static T By(SceneObject obj, float duration, V by)
    {
        T tween = Prepare(obj, duration);
        tween.to = tween.Changed(tween.from, by);
        tween.SkipWithoutDuration();
        return tween;
    }

    protected abstract V Changed(V from, V by);

    protected abstract V Between(V from, V to, float progress);

    /// <summary>Before the present value is read.</summary>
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
