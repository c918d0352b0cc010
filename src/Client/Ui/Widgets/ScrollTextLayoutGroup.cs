using System.Runtime.CompilerServices;
using Engine.Ui;

/// <summary>Positions each new child above the previous one, and keeps it there when others are removed.</summary>
public class ScrollTextLayoutGroup : ChildLayout
{
    /// <summary>The vertical distance between successive children.</summary>
    public float m_Spacing;

    private readonly ConditionalWeakTable<UiRectangle, object> places = [];
    private int placed;

    protected override void MeasureVertical()
    {
        foreach (UiRectangle child in Children)
        {
            if (!places.TryGetValue(child, out object? place))
                places.Add(child, place = new Vector2(0, m_Spacing * placed++));
            child.AnchoredPosition = (Vector2)place;
        }
    }
}
