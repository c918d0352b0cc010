/// <summary>Changes the size of an object. <c>By</c> multiplies.</summary>
public sealed class TweenerScale : VectorTweener<TweenerScale>
{
    protected override Vector3 Current { get => trans.LocalScale; set => trans.LocalScale = value; }

    protected override Vector3 Changed(Vector3 from, Vector3 by) => from * by;
}
