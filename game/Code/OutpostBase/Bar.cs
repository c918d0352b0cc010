using Engine.Text;

namespace Outpost;

/// <summary>A progress bar with a caption.</summary>
public sealed class Bar : StageBehaviour
{
    private Box? fill;
    private Label? label;

    /// <summary>Sets the fill, from 0 to 1, and the caption.</summary>
    public void Show(float share, string text)
    {
        share = Math.Clamp(share, 0, 1);
        if (fill!.Rectangle.AnchorMax.X != share)
            fill.Rectangle.AnchorMax = new(share, 1);
        label!.Text = text;
    }

    internal void Build(Color color)
    {
        fill = this.Fill<Box>("Fill");
        fill.Color = color;
        fill.Foot = color * new Color(0.8f, 0.8f, 0.85f);
        fill.Round = Look.BarHeight / 2;
        fill.TakesPointer = false;
        label = this.Text("", Look.SmallSize, Look.Text, TextAnchor.MiddleCenter);
        label.Style = TextStyle.Bold;
    }
}
