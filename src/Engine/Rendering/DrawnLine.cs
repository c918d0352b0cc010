using Engine.Application;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A line through points, turned to the camera.</summary>
public sealed class DrawnLine : Renderer
{
    private readonly Ribbon ribbon = new();
    private List<Vector3> points = [];

    /// <summary>Its points, in the object's space.</summary>
    public List<Vector3> Points { get => points; set => points = value ?? []; }
    /// <summary>How wide it is.</summary>
    public float Width { get; set; } = 1;
    /// <summary>The colour at its start.</summary>
    public Color StartColor { get; set; } = Color.White;
    /// <summary>The colour at its end.</summary>
    public Color EndColor { get; set; } = Color.White;

    internal override Material? MaterialAt(int i) => base.MaterialAt(i) is { } own ? own : Module<GraphicsState>.Current.MaterialOf("UI/Unlit/Transparent");

    internal override bool TryShape(in CameraView view, out DrawItem item)
    {
        Matrix4 place = Transform.LocalToWorld;
        ribbon.Points.Clear();
        foreach (Vector3 point in points)
            ribbon.Points.Add(place.Point(point));
        return ribbon.Shape(view, Width, StartColor, EndColor, out item);
    }

    internal override void Ended() => ribbon.Dispose();

    private protected override Box? LocalBounds => Around(points, Width);
}
