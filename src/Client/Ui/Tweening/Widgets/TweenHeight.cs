using Engine.Scene;
using Engine.Ui;

/// <summary>Tweens a widget's height in whole units.</summary>
public sealed class TweenHeight : ValueTweener<int>
{
    public UiRectangle? target;

    public TweenHeight() => from = to = 100;

    public override int value
    {
        get => (int)(Target?.SizeDifference.Y ?? 0);
        set => Target?.SizeDifference = Target.SizeDifference with { Y = value };
    }

    private UiRectangle? Target => (target ??= SceneObject.Get<UiRectangle>()).OrNull();

    public static TweenHeight? Begin(UiRectangle? widget, float duration, int height) =>
        Run<TweenHeight>(widget.OrNull()?.SceneObject, duration, height);

    protected override void OnUpdate(float factor, bool isFinished) => value = (int)MathF.Round(from * (1 - factor) + to * factor);
}
