/// <summary>Tweens all three axes together.</summary>
public abstract class VectorTweener<T> : TransformTweener<Vector3, T> where T : VectorTweener<T>
{
    protected override Vector3 Changed(Vector3 from, Vector3 by) => from + by;

    protected override Vector3 Between(Vector3 from, Vector3 to, float progress) => from + (to - from) * progress;
}
