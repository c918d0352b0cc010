/// <summary>Tweens one axis and leaves the others alone.</summary>
public abstract class AxisTweener<T> : TransformTweener<float, T> where T : AxisTweener<T>
{
    protected override float Changed(float from, float by) => from + by;

    protected override float Between(float from, float to, float progress) => from + (to - from) * progress;
}
