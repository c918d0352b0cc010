using Engine.Scene;

namespace Engine.Graphics;

/// <summary>A surface of triangles; the front of one is where its corners run clockwise. Assign an array again after changing it.</summary>
public sealed class Mesh : EngineObject
{
    private Box? bounds;
    private Vector3[] positions = [], normals = [];
    private Vector2[] uv = [];
    private Color32[] colors = [];
    private int[] triangles = [];

    /// <summary>The corners.</summary>
    public Vector3[] Positions
    {
        get => positions;
        set
        {
            Change(ref positions, value);
            bounds = null;
        }
    }

    /// <summary>A direction for each corner, for light.</summary>
    public Vector3[] Normals { get => normals; set => Change(ref normals, value); }

    /// <summary>A place in the texture for each corner.</summary>
    public Vector2[] Uv { get => uv; set => Change(ref uv, value); }

    /// <summary>A colour for each corner; white without.</summary>
    public Color32[] Colors { get => colors; set => Change(ref colors, value); }

    /// <summary>Three corner numbers for each triangle.</summary>
    public int[] Triangles { get => triangles; set => Change(ref triangles, value); }

    /// <summary>The box around all corners.</summary>
    public Box Bounds => bounds ??= Around(positions);

    private static Box Around(Vector3[] points)
    {
        if (points.Length == 0)
            return default;
        var box = new Box(points[0], default);
        foreach (Vector3 point in points)
            box.Enclose(point);
        return box;
    }

    private static void Change<T>(ref T[] array, T[] value)
    {
        ArgumentNullException.ThrowIfNull(value);
        array = value;
    }
}
