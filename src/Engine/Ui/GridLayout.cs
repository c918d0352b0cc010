namespace Engine.Ui;

/// <summary>Places its children in rows of equal cells, as many as fit into its width. Use <see cref="FitContent"/> only for its height.</summary>
public sealed class GridLayout : ChildLayout
{
    private Vector2 cellSize = new(100), spacing;
    private Vector4 padding;

    /// <summary>The size of each child.</summary>
    public Vector2 CellSize { get => cellSize; set => Change(ref cellSize, value); }

    /// <summary>The space between two cells.</summary>
    public Vector2 Spacing { get => spacing; set => Change(ref spacing, value); }

    /// <summary>The space around the cells: left, bottom, right, top.</summary>
    public Vector4 Padding { get => padding; set => Change(ref padding, value); }

    /// <inheritdoc/>
    protected override void ArrangeHorizontal() => Arrange(0, Columns);

    /// <inheritdoc/>
    protected override void ArrangeVertical() => Arrange(1, Columns);

    internal override Vector2 PreferredSize
    {
        get
        {
            int count = Children.Count, columns = Math.Min(Columns, Math.Max(1, count)), rows = (count + columns - 1) / columns;
            return new Vector2(columns, rows) * (cellSize + spacing) - spacing + new Vector2(padding.X + padding.Z, padding.Y + padding.W);
        }
    }

    /// <summary>The number of cells that fit into the width, at least one.</summary>
    private int Columns
    {
        get
        {
            float free = Rectangle.Size.X - padding.X - padding.Z + spacing.X + 0.01f;
            return Math.Max(1, (int)Math.Min(free / Math.Max(0.01f, cellSize.X + spacing.X), int.MaxValue));
        }
    }

    private void Arrange(int axis, int columns)
    {
        IReadOnlyList<UiRectangle> children = Children;
        for (int i = 0; i < children.Count; i++)
        {
            int cell = axis == 0 ? i % columns : i / columns;
            children[i].SetSize(axis, cellSize[axis]);
            Place(children[i], axis, LineLayout.Start(padding, axis) + cell * (cellSize[axis] + spacing[axis]));
        }
    }
}
