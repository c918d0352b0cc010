namespace Outpost;

/// <summary>Centres its children and makes them as large as fits at a fixed aspect ratio.</summary>
public sealed class AspectFrame : Arrangement
{
    /// <summary>Width divided by height.</summary>
    public float Ratio { get; set; } = 1;

    protected override float Measure(int axis) => 0;

    protected override void Arrange(int axis)
    {
        // The width depends on the height, which is only known in the vertical pass.
        if (axis == 0)
            return;
        float height = Math.Max(0, Math.Min(Room(1), Room(0) / Ratio)), width = height * Ratio;
        foreach (UiRectangle child in Children)
        {
            Place(child, 0, (Room(0) - width) / 2, width);
            Place(child, 1, (Room(1) - height) / 2, height);
        }
    }
}
