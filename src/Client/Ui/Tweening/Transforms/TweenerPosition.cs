/// <summary>Tweens an object's local position.</summary>
public sealed class TweenerPosition : VectorTweener<TweenerPosition>
{
    protected override Vector3 Current { get => trans.LocalPosition; set => trans.LocalPosition = value; }
}
