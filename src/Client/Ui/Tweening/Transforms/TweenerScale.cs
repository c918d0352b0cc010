/// <summary>Tweens an object's local scale. <c>By</c> multiplies the current scale.</summary>
public sealed class TweenerScale : VectorTweener<TweenerScale>
{
    protected override Vector3 Current { get => trans.LocalScale; set => trans.LocalScale = value; }

    protected override Vector3 Changed(Vector3 from, Vector3 by) => from * by;
}
