using Engine.Scene;

/// <summary>Tweens an object's local rotation.</summary>
public sealed class TweenRotation : UITweener
{
    /// <summary>Euler angles in degrees, like <see cref="to"/>.</summary>
    public Vector3 from;
    public Vector3 to;
    /// <summary>Whether to slerp along the shortest arc instead of interpolating the Euler angles.</summary>
    public bool quaternionLerp;
    public Transform? target;

    public Quaternion value
    {
        get => Target?.LocalRotation ?? Quaternion.Identity;
        set => Target?.LocalRotation = value;
    }

    private Transform? Target => (target ??= Transform).OrNull();

    /// <summary>Turns from 5 to 355 degrees through all angles between: set <see cref="quaternionLerp"/> on the result to go the short way.</summary>
    public static TweenRotation? Begin(SceneObject? go, float duration, Quaternion rot)
    {
        if (Begin<TweenRotation>(go, duration) is not { } tween)
            return null;
        tween.SetStartToCurrentValue();
        tween.to = Rotations.ToEuler(rot);
        tween.SkipWithoutDuration();
        return tween;
    }

    public override void SetStartToCurrentValue() => from = Rotations.ToEuler(value);

    public override void SetEndToCurrentValue() => to = Rotations.ToEuler(value);

    public void SetCurrentValueToStart() => value = Rotations.FromEuler(from);

    public void SetCurrentValueToEnd() => value = Rotations.FromEuler(to);

    protected override void OnUpdate(float factor, bool isFinished)
    {
        factor = Math.Clamp(factor, 0, 1);
        value = quaternionLerp
            ? Quaternion.Slerp(Rotations.FromEuler(from), Rotations.FromEuler(to), factor)
            : Rotations.FromEuler(Vector3.Lerp(from, to, factor));
    }
}
