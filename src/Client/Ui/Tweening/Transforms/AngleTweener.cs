using Engine.Scene;

/// <summary>Rotates an object about one axis, using the Euler angles cached by its <see cref="TweenerRotation"/>.</summary>
public abstract class AngleTweener<T> : AxisTweener<T> where T : AngleTweener<T>
{
    private TweenerRotation? whole;

    protected TweenerRotation tr => whole.OrNull() ?? (whole = StopRotationTweener());

    protected override void Prepare() => whole = StopRotationTweener();

    /// <summary>Gets or adds the object's <see cref="TweenerRotation"/> and stops it, since both would write the same angles.</summary>
    private TweenerRotation StopRotationTweener() => TweenerRotation.By(SceneObject, 0, Vector3.Zero);
}
