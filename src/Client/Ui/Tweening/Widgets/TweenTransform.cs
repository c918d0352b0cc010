using Engine.Scene;

/// <summary>Tweens an object's position, rotation and scale from those of one transform to another's.</summary>
public sealed class TweenTransform : UITweener
{
    /// <summary>The start pose; if null, the object's own pose at the first step.</summary>
    public Transform? from;
    public Transform? to;
    /// <summary>Whether the object becomes a child of <see cref="to"/> at the end.</summary>
    public bool parentWhenFinished;
    public Transform? target;

    private Vector3 position, scale;
    private Quaternion rotation;
    private bool isKnown;

    public static TweenTransform? Begin(SceneObject? go, float duration, Transform to) => Begin(go, duration, null, to);

    public static TweenTransform? Begin(SceneObject? go, float duration, Transform? from, Transform to)
    {
        if (Begin<TweenTransform>(go, duration) is not { } tween)
            return null;
        tween.from = from;
        tween.to = to;
        // Discard the start pose cached by the previous run.
        tween.EditorReset();
        tween.SkipWithoutDuration();
        return tween;
    }

    public override void EditorReset() => isKnown = false;

    protected override void OnUpdate(float factor, bool isFinished)
    {
        target ??= Transform;
        if (to == null || target == null)
            return;
        if (from != null)
            Place(target, from.Position, from.Rotation, from.LocalScale, factor);
        else
            PlaceFromStart(target, factor);
        if (parentWhenFinished && isFinished)
            target.SetParent(to, keepWorld: true);
    }

    private void PlaceFromStart(Transform moved, float factor)
    {
        if (!isKnown)
        {
            isKnown = true;
            position = moved.Position;
            rotation = moved.Rotation;
            scale = moved.LocalScale;
        }

        Place(moved, position, rotation, scale, factor);
    }

    private void Place(Transform moved, Vector3 position, Quaternion rotation, Vector3 scale, float factor)
    {
        moved.Position = position * (1 - factor) + to!.Position * factor;
        moved.LocalScale = scale * (1 - factor) + to.LocalScale * factor;
        moved.Rotation = Quaternion.Slerp(rotation, to.Rotation, Math.Clamp(factor, 0, 1));
    }
}
