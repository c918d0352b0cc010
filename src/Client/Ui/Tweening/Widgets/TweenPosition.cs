using Engine.Scene;
using Engine.Ui;

/// <summary>Tweens an object's local or world position.</summary>
public sealed class TweenPosition : ValueTweener<Vector3>
{
    public Transform? target;
    public bool worldSpace;
    /// <summary>Whether local positions are offset by the parent's size times the pivot's distance from the centre.</summary>
    public bool considerUIAnchor;

    public override Vector3 value
    {
        get => (worldSpace ? Target?.Position : Target?.LocalPosition) ?? default;
        set
        {
            if (worldSpace)
                Target?.Position = value;
            else
                Target?.LocalPosition = considerUIAnchor ? value + PivotOffset() : value;
        }
    }

    private Transform? Target => (target ??= Transform).OrNull();

    public static TweenPosition? Begin(SceneObject? go, float duration, Vector3 pos) => Run<TweenPosition>(go, duration, pos);

    public static TweenPosition? Begin(SceneObject? go, float duration, Vector3 pos, bool worldSpace) =>
        Run<TweenPosition>(go, duration, pos, tween => tween.worldSpace = worldSpace);

    protected override void OnUpdate(float factor, bool isFinished) => value = from * (1 - factor) + to * factor;

    private Vector3 PivotOffset()
    {
        if (Target?.Parent?.SceneObject.Get<UiRectangle>() is not { } parent || Target.SceneObject.Get<UiRectangle>() is not { } own)
            return default;
        return new(parent.Rect.Width * (own.Pivot.X - 0.5f), parent.Rect.Height * (own.Pivot.Y - 0.5f), 0);
    }
}
