using Engine.Scene;

/// <summary>A <see cref="UITweener"/> between a start and an end value of type V.</summary>
public abstract class ValueTweener<V> : UITweener
{
    public V from = default!;
    public V to = default!;

    /// <summary>The current value of the animated property.</summary>
    public abstract V value { get; set; }

    public override void SetStartToCurrentValue() => from = value;

    public override void SetEndToCurrentValue() => to = value;

    public void SetCurrentValueToStart() => value = from;

    public void SetCurrentValueToEnd() => value = to;

    /// <summary>Starts the object's tweener of type T from the current value to the target; null if the object is null.</summary>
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
