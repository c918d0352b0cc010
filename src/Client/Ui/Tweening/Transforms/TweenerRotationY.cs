/// <summary>Tweens an object's local Euler angle about y.</summary>
public sealed class TweenerRotationY : AngleTweener<TweenerRotationY>
{
    protected override float Current { get => tr.rotation.Y; set => tr.rotation = tr.rotation with { Y = value }; }
}
