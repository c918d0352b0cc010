/// <summary>Turns an object about one axis, with the angles that its <see cref="TweenerRotation"/> remembers.</summary>
public abstract class AngleTweener<T> : AxisTweener<T> where T : AngleTweener<T>
{
    private TweenerRotation? whole;

    protected TweenerRotation tr => whole != null ? whole : whole = Halted();

    protected override void Prepare() => whole = Halted();

    /// <summary>Two can't turn the object at once: the other one stops where it is.</summary>
    private TweenerRotation Halted() => TweenerRotation.By(SceneObject, 0, Vector3.Zero);
}
