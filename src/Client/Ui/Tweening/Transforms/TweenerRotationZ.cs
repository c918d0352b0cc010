/// <summary>Tweens an object's local Euler angle about z.</summary>
public sealed class TweenerRotationZ : AngleTweener<TweenerRotationZ>
{
    protected override float Current { get => tr.rotation.Z; set => tr.rotation = tr.rotation with { Z = value }; }
}
