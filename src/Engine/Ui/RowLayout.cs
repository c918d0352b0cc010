namespace Engine.Ui;

/// <summary>Places its children side by side.</summary>
public sealed class RowLayout : ChildLayout
{
    /// <summary>The space between two.</summary>
    public float Spacing { get; set; }
    /// <summary>The space around all: left, bottom, right, top.</summary>
    public Vector4 Padding { get; set; }
}
