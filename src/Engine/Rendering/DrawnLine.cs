using Engine.Application;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Renders a polyline as a ribbon that faces the camera.</summary>
public sealed class DrawnLine : Renderer
{
    private readonly Ribbon ribbon = new();
    private List<Vector3> points = [];

    /// <summary>The points in local space.</summary>
    public List<Vector3> Points { get => points; set => points = value ?? []; }
    /// <summary>The width in world units.</summary>
    public float Width { get; set; } = 1;
    /// <summary>The colour at the first point.</summary>
    public Color StartColor { get; set; } = Color.White;
    /// <summary>The colour at the last point.</summary>
    public Color EndColor { get; set; } = Color.White;

    internal override Material? MaterialAt(int i) => base.MaterialAt(i) is { } own ? own : Module<GraphicsState>.Current.MaterialOf("UI/Unlit/Transparent");

    internal override bool TryGetDrawItem(in CameraView view, out DrawItem item)
    {
        Matrix4 localToWorld = Transform.LocalToWorld;
        ribbon.Points.Clear();
        foreach (Vector3 point in points)
            ribbon.Points.Add(localToWorld.Point(point));
        return ribbon.TryBuild(view, Width, StartColor, EndColor, out item);
    }

    internal override void Ended() => ribbon.Dispose();

    private protected override Box? LocalBounds => Around(points, Width);
}
