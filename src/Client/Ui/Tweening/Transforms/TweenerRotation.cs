/// <summary>Turns an object within its parent by angles, which it remembers: they may go on beyond 360 degrees.</summary>
public sealed class TweenerRotation : VectorTweener<TweenerRotation>
{
    private Vector3? angles;

    /// <summary>The angles in degrees. The transform is asked only the first time.</summary>
    public Vector3 rotation
    {
        get => angles ??= trans.LocalAngles;
        set
        {
            angles = value;
            trans.LocalAngles = value;
        }
    }

    protected override Vector3 Current { get => rotation; set => rotation = value; }
}
