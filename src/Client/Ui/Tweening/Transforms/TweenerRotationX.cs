/// <summary>Tweens an object's local Euler angle about x.</summary>
public sealed class TweenerRotationX : AngleTweener<TweenerRotationX>
{
    protected override float Current { get => tr.rotation.X; set => tr.rotation = tr.rotation with { X = value }; }
}
