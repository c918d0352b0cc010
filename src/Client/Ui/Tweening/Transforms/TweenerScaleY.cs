/// <summary>Tweens the y of an object's local scale. <c>By</c> adds to the current value.</summary>
public sealed class TweenerScaleY : AxisTweener<TweenerScaleY>
{
    protected override float Current
    {
        get => trans.LocalScale.Y;
        set => trans.LocalScale = trans.LocalScale with { Y = value };
    }
}
