/// <summary>Changes the height of an object. <c>By</c> adds.</summary>
public sealed class TweenerScaleY : AxisTweener<TweenerScaleY>
{
    protected override float Current
    {
        get => trans.LocalScale.Y;
        set => trans.LocalScale = trans.LocalScale with { Y = value };
    }
}
