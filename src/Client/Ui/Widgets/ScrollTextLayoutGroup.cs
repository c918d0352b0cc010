using Engine.Ui;

/// <summary>Positions each new child above the previous one, and keeps it there when others are removed.</summary>
public class ScrollTextLayoutGroup : ChildLayout
{
    /// <summary>The vertical distance between successive children.</summary>
    public float m_Spacing;

    private readonly Dictionary<UiRectangle, Vector2> places = new(2);

    protected override void MeasureVertical()
    {
        foreach (UiRectangle child in Children)
        {
            if (!places.TryGetValue(child, out Vector2 place))
                places.Add(child, place = new(0, m_Spacing * places.Count));
            child.AnchoredPosition = place;
        }
    }
}
