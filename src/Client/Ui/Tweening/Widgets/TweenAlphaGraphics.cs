using Engine.Scene;
using Engine.Ui;

/// <summary>Tweens the alpha of the target's graphic and, optionally, of its descendants' graphics.</summary>
public sealed class TweenAlphaGraphics : ValueTweener<float>
{
    public bool isContainChild;
    public Transform? target;

    private readonly TargetGraphics graphics = new();

    public TweenAlphaGraphics() => from = to = 1;

    public override float value
    {
        get => Clamped(from, to, tweenFactor);
        set
        {
            foreach (UiGraphic graphic in graphics.Of(target.OrNull() ?? Transform, isContainChild))
            {
                if (graphic != null)
                    graphic.Color = graphic.Color with { A = value };
            }
        }
    }

    /// <summary>Fades from <see cref="ValueTweener{V}.from"/>, not from the current alpha: set it on the result.</summary>
    public static TweenAlphaGraphics? Begin(SceneObject? go, float duration, float alpha) => Run<TweenAlphaGraphics>(go, duration, alpha);

    public override void EditorReset() => graphics.Forget();

    protected override void OnUpdate(float factor, bool isFinished) => value = Clamped(from, to, factor);
}
