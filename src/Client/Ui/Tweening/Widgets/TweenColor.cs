using Engine.Scene;
using Engine.Ui;

/// <summary>Tweens the colour of the target's graphic and, optionally, of its descendants' graphics.</summary>
public sealed class TweenColor : ValueTweener<Color>
{
    public bool isContainChild;
    public Transform? target;

    private readonly TargetGraphics graphics = new();

    public TweenColor() => from = to = Color.White;

    /// <summary>The colour applied last; transparent black before the first.</summary>
    public Color curColor { get; private set; }

    public override Color value
    {
        get => curColor;
        set
        {
            curColor = value;
            foreach (UiGraphic graphic in graphics.Of(target.OrNull() ?? Transform, isContainChild))
            {
                if (graphic != null)
                    graphic.Color = value;
            }
        }
    }

    /// <summary>Tweens from <see cref="curColor"/>, not from the graphic's colour: set <see cref="ValueTweener{V}.from"/> on the result.</summary>
    public static TweenColor? Begin(SceneObject? go, float duration, Color color) => Run<TweenColor>(go, duration, color);

    public override void EditorReset() => graphics.Forget();

    protected override void OnUpdate(float factor, bool isFinished) => value = Color.Lerp(from, to, factor);
}
