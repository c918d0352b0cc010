/// <summary>Tweens an object's local Euler angles. It caches the angles, so they can exceed 360 degrees.</summary>
public sealed class TweenerRotation : VectorTweener<TweenerRotation>
{
    private Vector3? angles;

    /// <summary>The cached angles in degrees; read from the transform only the first time.</summary>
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
