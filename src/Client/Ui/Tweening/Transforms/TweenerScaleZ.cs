/// <summary>Tweens the z of an object's local scale. <c>By</c> adds to the current value.</summary>
public sealed class TweenerScaleZ : AxisTweener<TweenerScaleZ>
{
    protected override float Current
    {
        get => trans.LocalScale.Z;
        set => trans.LocalScale = trans.LocalScale with { Z = value };
    }
}
