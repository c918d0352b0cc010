using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Builds a camera-facing strip along a list of points, for lines and trails.</summary>
internal sealed class Ribbon : IDisposable
{
    private static readonly VertexLayout layout = new(24,
        new(VertexAttribute.Position, VertexFormat.Float3, 0),
        new(VertexAttribute.Uv0, VertexFormat.Float2, 12),
        new(VertexAttribute.Color, VertexFormat.Color32, 20));

    private readonly List<Vector3> points = [];
    private Geometry? geometry;
    private Vertex[] vertices = [];
    private int written;

    /// <summary>The world-space points; fill them before calling <see cref="TryBuild"/>.</summary>
    public List<Vector3> Points => points;

    public void Dispose() => geometry?.Dispose();

    /// <summary>Uploads the strip for a camera and returns its draw item. False with fewer than two points.</summary>
    public bool TryBuild(in CameraView view, float width, Color start, Color end, out DrawItem item)
    {
        item = default;
        if (points.Count < 2)
            return false;
        if (vertices.Length < points.Count * 2)
            vertices = new Vertex[points.Capacity * 2];
        Vector3 forward = view.Camera.Transform.Forward;
        for (int i = 0; i < points.Count; i++)
        {
            Vector3 along = points[Math.Min(i + 1, points.Count - 1)] - points[Math.Max(i - 1, 0)];
            Vector3 side = Vector3.Cross(along, view.Camera.Orthographic ? -forward : view.Position - points[i]);
            float length = side.Length();
            side = length < 1e-9f ? default : side * (width / 2 / length);
            float t = i / (points.Count - 1f);
            Color32 color = Color.Lerp(start, end, t).To32();
            vertices[2 * i] = new(points[i] - side, new(t, 0), color);
            vertices[2 * i + 1] = new(points[i] + side, new(t, 1), color);
        }

        geometry ??= new(layout);
        geometry.WriteVertices<Vertex>(0, vertices.AsSpan(0, points.Count * 2));
        WriteIndices(geometry);
        item = new() { Geometry = geometry, Material = null!, IndexCount = (points.Count - 1) * 6 };
        return true;
    }

    private void WriteIndices(Geometry geometry)
    {
        for (; written < points.Count - 1; written++)
        {
            int first = written * 2;
            geometry.WriteIndices(written * 6, [first, first + 1, first + 3, first, first + 3, first + 2]);
        }
    }

    private readonly record struct Vertex(Vector3 Position, Vector2 Uv, Color32 Color);
}
