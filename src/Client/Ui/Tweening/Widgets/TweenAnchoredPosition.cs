using Engine.Scene;
using Engine.Ui;

/// <summary>Tweens a widget's anchored position.</summary>
public sealed class TweenAnchoredPosition : ValueTweener<Vector2>
{
    public UiRectangle? target;

    public override Vector2 value
    {
        get => Target?.AnchoredPosition ?? default;
        set => Target?.AnchoredPosition = value;
    }

    private UiRectangle? Target => (target ??= SceneObject.Get<UiRectangle>()).OrNull();

    public static TweenAnchoredPosition? Begin(SceneObject? go, float duration, Vector2 pos) => Run<TweenAnchoredPosition>(go, duration, pos);

    public static TweenAnchoredPosition? Begin(SceneObject? go, float duration, Vector3 pos) => Begin(go, duration, new Vector2(pos.X, pos.Y));

    protected override void OnUpdate(float factor, bool isFinished) => value = from * (1 - factor) + to * factor;
}
