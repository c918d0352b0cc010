using Engine.Application;

namespace Outpost;

/// <summary>Lays out its children in a row or a column, stretched across the other axis.</summary>
public sealed class Stack : Arrangement
{
    /// <summary>True for a row, false for a column.</summary>
    [Stored]
    public bool IsRow { get; set; }

    /// <summary>Overrides <see cref="IsRow"/>: a row in a landscape window, a column in a portrait one.</summary>
    public bool FollowsWindow { get; set; }

    private int Axis => FollowsWindow ? (Screen.Width > Screen.Height ? 0 : 1) : IsRow ? 0 : 1;

    protected override float Measure(int axis)
    {
        float length = 0;
        IReadOnlyList<UiRectangle> children = Children;
        foreach (UiRectangle child in children)
            length = axis == Axis ? length + LengthOf(child, axis) : Math.Max(length, LengthOf(child, axis));
        return axis == Axis ? length + Spacing * Math.Max(0, children.Count - 1) : length;
    }

    protected override void Arrange(int axis)
    {
        float room = Room(axis);
        IReadOnlyList<UiRectangle> children = Children;
        if (axis != Axis)
        {
            foreach (UiRectangle child in children)
                PlaceAcross(child, axis, room);
            return;
        }

        float perShare = LengthPerShare(axis, room), start = 0;
        foreach (UiRectangle child in children)
        {
            float length = Math.Max(GrowOf(child) * perShare, MinLengthOf(child, axis));
            Place(child, axis, start, length);
            start += length + Spacing;
        }
    }

    /// <summary>Divides the free space among the growing children. One that needs more than its share keeps its own length.</summary>
    private float LengthPerShare(int axis, float room)
    {
        IReadOnlyList<UiRectangle> children = Children;
        float perShare = float.MaxValue;
        while (true)
        {
            float shares = 0, free = room - Spacing * Math.Max(0, children.Count - 1);
            foreach (UiRectangle child in children)
            {
                if (GrowOf(child) > 0 && MinLengthOf(child, axis) / GrowOf(child) <= perShare)
                    shares += GrowOf(child);
                else
                    free -= MinLengthOf(child, axis);
            }

            float next = shares > 0 ? Math.Max(0, free) / shares : 0;
            if (next >= perShare)
                return perShare;
            perShare = next;
        }
    }

    // Text wraps in a narrow column, so a growing child has a minimum height but no minimum width.
    private static float MinLengthOf(UiRectangle child, int axis) => axis == 0 && GrowOf(child) > 0 ? 0 : LengthOf(child, axis);

    private void PlaceAcross(UiRectangle child, int axis, float room)
    {
        float length = child.SceneObject.Get<Cell>() is { } cell && cell.Size[axis] > 0 ? Math.Min(room, cell.Size[axis]) : room;
        Place(child, axis, axis == 1 ? (room - length) / 2 : 0, length);
    }

    private static float GrowOf(UiRectangle child) => child.SceneObject.Get<Cell>()?.Grow ?? 0;
}
