using Engine.Scene;
using Engine.Ui;

/// <summary>Tweens a widget's width in whole units.</summary>
public sealed class TweenWidth : ValueTweener<int>
{
    public UiRectangle? target;

    public TweenWidth() => from = to = 100;

    public override int value
    {
        get => (int)(Target?.SizeDifference.X ?? 0);
        set => Target?.SizeDifference = Target.SizeDifference with { X = value };
    }

    private UiRectangle? Target => (target ??= SceneObject.Get<UiRectangle>()).OrNull();

    public static TweenWidth? Begin(UiRectangle? widget, float duration, int width) =>
        Run<TweenWidth>(widget.OrNull()?.SceneObject, duration, width);

    protected override void OnUpdate(float factor, bool isFinished) => value = (int)MathF.Round(from * (1 - factor) + to * factor);
}
