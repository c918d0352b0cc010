namespace Engine.Ui;

/// <summary>Places its children in rows of equal cells.</summary>
public sealed class GridLayout : ChildLayout
{
    /// <summary>The size of each child.</summary>
    public Vector2 CellSize { get; set; } = new(100);
    /// <summary>The space between two cells.</summary>
    public Vector2 Spacing { get; set; }
    /// <summary>The space around all: left, bottom, right, top.</summary>
    public Vector4 Padding { get; set; }
}
