using Engine.Scene;

/// <summary>A tweener between two values of one kind.</summary>
public abstract class ValueTweener<V> : UITweener
{
    public V from = default!;
    public V to = default!;

    /// <summary>What is shown now.</summary>
    public abstract V value { get; set; }

    public override void SetStartToCurrentValue() => from = value;

    public override void SetEndToCurrentValue() => to = value;

    public void SetCurrentValueToStart() => value = from;

    public void SetCurrentValueToEnd() => value = to;

    /// <summary>Runs the object's tweener of a kind from what is shown now to another value.</summary>
    protected static T? Run<T>(SceneObject? go, float duration, V to, Action<T>? prepare = null) where T : ValueTweener<V>
    {
        if (Begin<T>(go, duration) is not { } tween)
            return null;
        prepare?.Invoke(tween);
        tween.from = tween.value;
        tween.to = to;
        tween.SkipWithoutDuration();
        return tween;
    }

    protected static float Clamped(float from, float to, float factor) => from + (to - from) * Math.Clamp(factor, 0, 1);
}
