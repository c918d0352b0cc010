namespace Engine.Rendering;

/// <summary>A line through points, turned to the camera.</summary>
public sealed class DrawnLine : Renderer
{
    private List<Vector3> points = [];

    /// <summary>Its points, in the object's space.</summary>
    public List<Vector3> Points { get => points; set => points = value ?? []; }
    /// <summary>How wide it is.</summary>
    public float Width { get; set; } = 1;
    /// <summary>The colour at its start.</summary>
    public Color StartColor { get; set; } = Color.White;
    /// <summary>The colour at its end.</summary>
    public Color EndColor { get; set; } = Color.White;
}
