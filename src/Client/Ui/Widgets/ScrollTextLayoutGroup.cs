using Engine.Ui;

/// <summary>Places each child once, above the one before, and leaves it there when others go.</summary>
public class ScrollTextLayoutGroup : ChildLayout
{
    /// <summary>From one child to the next.</summary>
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
