/// <summary>Changes the depth of an object. <c>By</c> adds.</summary>
public sealed class TweenerScaleZ : AxisTweener<TweenerScaleZ>
{
    protected override float Current
    {
        get => trans.LocalScale.Z;
        set => trans.LocalScale = trans.LocalScale with { Z = value };
    }
}
