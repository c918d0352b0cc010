/// <summary>Tweens the x of an object's local scale. <c>By</c> adds to the current value.</summary>
public sealed class TweenerScaleX : AxisTweener<TweenerScaleX>
{
    protected override float Current
    {
        get => trans.LocalScale.X;
        set => trans.LocalScale = trans.LocalScale with { X = value };
    }
}
