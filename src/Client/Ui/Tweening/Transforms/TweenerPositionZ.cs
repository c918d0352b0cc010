/// <summary>Tweens the z of an object's local position.</summary>
public sealed class TweenerPositionZ : AxisTweener<TweenerPositionZ>
{
    protected override float Current
    {
        get => trans.LocalPosition.Z;
        set => trans.LocalPosition = trans.LocalPosition with { Z = value };
    }
}
