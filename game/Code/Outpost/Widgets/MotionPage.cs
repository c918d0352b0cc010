namespace Outpost;

/// <summary>Compares the ease curves, and plots formulas with the expression evaluator.</summary>
public sealed class MotionPage : Panel
{
    private const float MinLane = 34, Ball = 30, OvershootShare = 0.24f;

    private static readonly string[] families = ["Quad", "Cubic", "Quart", "Quint", "Expo", "Circ", "Sine", "Elastic", "Bounce", "Back"];
    private static readonly string[] variants = ["In", "Out", "In, out", "Out, in"];

    private readonly List<(TweenAnchoredPosition Tween, Box Course)> balls = [];
    private UIPlayTween? race;

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        Stack curves = sides.Card("Curves").Growing();
        foreach (string family in families)
            AddLane(curves, family);
        race = curves.SceneObject.Add<UIPlayTween>();
        race.style = UITweener.Style.PingPong;
        race.tweenData = [.. balls.Select(ball => new UITweenData { tweenTarget = ball.Tween.SceneObject })];
        Stack keys = curves.Row();
        for (int i = 0; i < variants.Length; i++)
        {
            int variant = i;
            keys.Button(variants[i], () => Start(variant)).Growing();
        }

        Stack formulas = sides.Card("Formulas").Growing();
        var plot = formulas.Fill<Plot>("Plot").Growing(minHeight: 210);
        Label news = formulas.Text("", Look.SmallSize, Look.QuietText);
        TextField? field = null;
        field = formulas.Field("A formula of x, from 0 to 1", Draw);
        Draw("0.5 + sin(x * 4 * PI) / (2 + 8 * x)");

        void Draw(string formula)
        {
            string? error = plot.Show(formula);
            news.Text = error == null ? "Change it and press Enter." : $"This formula can't be drawn: {error}";
            news.Color = error == null ? Look.QuietText : Look.Red;
            field!.Text = formula;
        }
    }

    // The courses change their length with the window.
    protected override void OnFrame()
    {
        foreach (var (tween, course) in balls)
            tween.to = new(course.Rectangle.Rect.Width, 0);
    }

    private void AddLane(Stack card, string family)
    {
        Stack row = card.Row().Growing(minHeight: MinLane);
        row.Text(family, Look.SmallSize).Sized(110, 0);
        var lane = row.Fill<Box>("Lane").Growing();
        lane.Color = Look.Well;
        var course = lane.Fill<Box>("Course");
        course.Color = Look.CardEdge;
        course.Round = 2;
        course.Rectangle.AnchorMin = new(OvershootShare, 0.5f);
        course.Rectangle.AnchorMax = new(1 - OvershootShare, 0.5f);
        course.Rectangle.SizeDifference = new(0, 4);
        var ball = course.Fill<Box>("Ball");
        ball.Color = Look.Gold;
        ball.Foot = Look.DeepGold;
        ball.Round = Ball / 2;
        ball.Rectangle.AnchorMin = ball.Rectangle.AnchorMax = new(0, 0.5f);
        ball.Rectangle.SizeDifference = new(Ball);
        var tween = ball.SceneObject.Add<TweenAnchoredPosition>();
        tween.from = tween.to = ball.Rectangle.AnchoredPosition;
        tween.Enabled = false;
        balls.Add((tween, course));
    }

    private void Start(int variant)
    {
        for (int i = 0; i < balls.Count; i++)
        {
            TweenAnchoredPosition tween = balls[i].Tween;
            tween.method = (EaseFunctions.Ease)(1 + i * 4 + variant);
            tween.duration = 1.6f;
        }

        race!.UpdateTweenList(true);
        race.PlayForward(true);
    }
}
