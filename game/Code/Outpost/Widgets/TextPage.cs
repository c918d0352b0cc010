using CustomRichText;
using Engine.Text;

namespace Outpost;

/// <summary>Rich text with sprites and links, a typewriter, and text effects.</summary>
public sealed class TextPage : Panel
{
    private const string Letter = "The scouts are back: <quon=0#34#34>swords</quon> three bands to the north, <quon=0#34#34>flame</quon> one camp burning, "
        + "and 山谷里很安静 in the valley. <quon=1#north#3>Send the riders north</quon> or <quon=2#camp>put out the fire</quon>?";

    private const string Tale = "Long ago<speed=0.3>...<speed=0.05> a <color=#F2BC57>golden bell</color> hung over this <b>pass</b>. 钟声传到很远的地方。";

    private Label? answer;
    private ScrollText? news;

    public override void Build(Stack body)
    {
        Stack sides = body.Sides().Growing();
        Stack letter = sides.Card("Pictures and links in a text").Growing();
        var rich = Add<RichText>(letter, Letter, 150);
        rich.TakesPointer = true;
        (rich.m_SpriteAtlas, rich.HrefClickColor) = ([Library.Icons], Look.Gold);
        rich.OnHrefClickEventEmpty = () => answer!.Text = "That was no link.";
        answer = letter.Text("Click one of the links.", Look.SmallSize, Look.QuietText);

        letter.Text("A typewriter", Look.HeadSize, Look.Gold);
        var typewriter = Add<TypeWriterText>(letter, Tale, 90);
        Stack keys = letter.Row();
        keys.Button("Again", typewriter.StartTyping).Growing();
        keys.Button("All at once", typewriter.ShowAll).Growing();

        Stack effects = sides.Card("Letters").Growing();
        Add<Label>(effects, "Wide apart 字距").SceneObject.Add<TextSpacing>().Spacing = 8;
        AddLine(Add<Label>(effects, "Underlined 下划线"), UnderLineType.Bottom);
        AddLine(Add<Label>(effects, "Struck out 删除线"), UnderLineType.Center);
        var two = Add<Label>(effects, "Two colours 渐变").SceneObject.Add<TextGradientSimple>();
        (two.topColor, two.bottomColor) = (Look.Text.To32(), Look.Red.To32());
        var three = Add<Label>(effects, "Three colours 渐变").SceneObject.Add<TextGradientMultiply>();
        three.gradientColor.Keys.AddRange([(0, Look.Gold), (0.5f, Look.Text), (1, Look.Blue)]);
        AddNews(effects);
    }

    protected override void OnStarted()
    {
        // Not in Build: on a page that was never shown, OnDestroyed doesn't run either.
        RichText.OnHrefClick.Add(Answer);
        // The ticker needs the widths from the first layout pass.
        news!.BeginMove(true, 0, 120, true, null, null);
    }

    protected override void OnDestroyed() => RichText.OnHrefClick.Remove(Answer);

    private void Answer(int id, string name, string? parameter, Vector2 size) =>
        answer!.Text = $"You clicked the link \"{name}\"" + (string.IsNullOrEmpty(parameter) ? "." : $", whose parameter is {parameter}.");

    private static T Add<T>(Stack card, string text, float height = 58) where T : Label
    {
        var label = card.Fill<T>("Text").Sized(0, height);
        label.FontSize = height > 58 ? Look.TextSize : Look.HeadSize;
        label.Color = Look.Text;
        label.TakesPointer = false;
        label.Text = text;
        return label;
    }

    private static void AddLine(Label label, UnderLineType type)
    {
        // The underline reads its settings when it is activated.
        label.SceneObject.Active = false;
        var line = label.SceneObject.Add<UnderLineText>();
        (line.linkText, line.underLineType) = (label, type);
        label.SceneObject.Active = true;
    }

    private void AddNews(Stack card)
    {
        var window = card.Fill<ClipRectangle>("News").Sized(0, 58);
        var text = window.Text("News of the outpost: the road over the pass is open again. 山口的路又通了。", Look.TextSize, Look.Gold);
        text.Horizontal = text.Vertical = TextOverflow.Overflow;
        text.SceneObject.Add<FitContent>();
        news = text.SceneObject.Add<ScrollText>();
    }
}
