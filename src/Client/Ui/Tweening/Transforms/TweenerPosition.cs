/// <summary>Moves an object within its parent.</summary>
public sealed class TweenerPosition : VectorTweener<TweenerPosition>
{
    protected override Vector3 Current { get => trans.LocalPosition; set => trans.LocalPosition = value; }
}
