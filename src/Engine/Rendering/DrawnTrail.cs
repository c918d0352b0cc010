using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>Renders a ribbon along the path that the object has moved.</summary>
public sealed class DrawnTrail : Renderer
{
    // A shorter movement moves the last point instead of adding one.
    private const float ShortestStep = 0.1f;

    private readonly Ribbon ribbon = new();
    private readonly List<double> times = [];

    /// <summary>The lifetime of each point of the trail.</summary>
    public float Seconds { get; set; } = 5;
    /// <summary>The width in world units.</summary>
    public float Width { get; set; } = 1;

    /// <summary>Removes the existing trail, for example after a teleport.</summary>
    public void Clear()
    {
        ribbon.Points.Clear();
        times.Clear();
    }

    /// <summary>Drops expired points and extends the trail to the current position. Called once per frame.</summary>
    internal void Advance(double now)
    {
        List<Vector3> points = ribbon.Points;
        int old = 0;
        while (old < times.Count && now - times[old] > Seconds)
            old++;
        points.RemoveRange(0, old);
        times.RemoveRange(0, old);
        Vector3 here = Transform.Position;
        // The last point follows the object; the distance is measured from the fixed point before it.
        if (points.Count < 2 || Vector3.Distance(points[^2], here) >= ShortestStep)
        {
            points.Add(here);
            times.Add(now);
        }

        (points[^1], times[^1]) = (here, now);
    }

    internal override Material? MaterialAt(int i) => base.MaterialAt(i) is { } own ? own : Module<GraphicsState>.Current.MaterialOf("UI/Unlit/Transparent");

    internal override bool TryGetDrawItem(in CameraView view, out DrawItem item) => ribbon.TryBuild(view, Width, Color.White, Color.White, out item);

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

    private protected override Matrix4 BoundsMatrix => Matrix4.Identity;
}
