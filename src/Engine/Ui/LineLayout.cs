namespace Engine.Ui;

/// <summary>Calculations shared by <see cref="RowLayout"/> and <see cref="ColumnLayout"/>.</summary>
internal static class LineLayout
{
    /// <summary>The total size of children stacked along an axis, including spacing and padding.</summary>
    public static Vector2 Measure(IReadOnlyList<UiRectangle> children, int axis, float spacing, Vector4 padding)
    {
        Vector2 size = default;
        for (int i = 0; i < children.Count; i++)
        {
            Vector2 child = children[i].Size;
            size[axis] += child[axis] + (i > 0 ? spacing : 0);
            size[1 - axis] = Math.Max(size[1 - axis], child[1 - axis]);
        }

        return size + new Vector2(padding.X + padding.Z, padding.Y + padding.W);
    }

    /// <summary>The offset of the first child from the left edge (axis 0) or the top edge (axis 1).</summary>
    public static float Start(Vector4 padding, int axis) => axis == 0 ? padding.X : padding.W;
}
