using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>A ribbon along the way that the object has taken.</summary>
public sealed class DrawnTrail : Renderer
{
    // Shorter steps only move the last point.
    private const float ShortestStep = 0.1f;

    private readonly Ribbon ribbon = new();
    private readonly List<double> times = [];

    /// <summary>How long a point stays.</summary>
    public float Seconds { get; set; } = 5;
    /// <summary>How wide it is.</summary>
    public float Width { get; set; } = 1;

    /// <summary>Forgets the way so far.</summary>
    public void Clear()
    {
        ribbon.Points.Clear();
        times.Clear();
    }

    /// <summary>Once a frame: the way grows at its head and ends at its tail.</summary>
    internal void Advance(double now)
    {
        List<Vector3> points = ribbon.Points;
        int old = 0;
        while (old < times.Count && now - times[old] > Seconds)
            old++;
        points.RemoveRange(0, old);
        times.RemoveRange(0, old);
        Vector3 here = Transform.Position;
        // The last point is the object itself and the one before it the last that was left behind.
        if (points.Count < 2 || Vector3.Distance(points[^2], here) >= ShortestStep)
        {
            points.Add(here);
            times.Add(now);
        }

        (points[^1], times[^1]) = (here, now);
    }

    internal override Material? MaterialAt(int i) => base.MaterialAt(i) is { } own ? own : Module<GraphicsState>.Current.MaterialOf("UI/Unlit/Transparent");

    internal override bool TryShape(in CameraView view, out DrawItem item) => ribbon.Shape(view, Width, Color.White, Color.White, out item);

    internal override void SwitchedOn()
    {
        base.SwitchedOn();
        Module<RenderLists>.Current.Trails.Add(this);
    }

    internal override void SwitchedOff()
    {
        base.SwitchedOff();
        Module<RenderLists>.Current.Trails.Remove(this);
        Clear();
    }

    internal override void Ended() => ribbon.Dispose();

    private protected override Box? LocalBounds => Around(ribbon.Points, Width);

    private protected override Matrix4 BoundsPlace => Matrix4.Identity;
}
