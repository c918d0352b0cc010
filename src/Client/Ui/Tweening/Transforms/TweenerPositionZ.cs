/// <summary>Moves an object within its parent along z.</summary>
public sealed class TweenerPositionZ : AxisTweener<TweenerPositionZ>
{
    protected override float Current
    {
        get => trans.LocalPosition.Z;
        set => trans.LocalPosition = trans.LocalPosition with { Z = value };
    }
}
