/// <summary>Changes the width of an object. <c>By</c> adds.</summary>
public sealed class TweenerScaleX : AxisTweener<TweenerScaleX>
{
    protected override float Current
    {
        get => trans.LocalScale.X;
        set => trans.LocalScale = trans.LocalScale with { X = value };
    }
}
