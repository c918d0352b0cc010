using System.Numerics;
using Engine.Maths;

namespace Content.World;

/// <summary>A flat-shaded, vertex-coloured mesh that is put together from simple shapes. Colours are written 0xRRGGBB.</summary>
internal sealed class Solid(string name)
{
    // The direction of the sun in "world.template".
    private static readonly Vector3 sunlight = Vector3.Transform(Vector3.UnitZ, Rotations.FromEuler(new(46, 68, 0)));

    public string Name => name;

    public List<(Vector3 Position, Vector3 Normal, Vector4 Color)> Vertices { get; } = [];

    public List<int> Triangles { get; } = [];

    /// <summary>Applies to the shapes added from now on.</summary>
    public Matrix4 Transform { get; set; } = Matrix4.Identity;

    public Solid At(Vector2 position, float yaw = 0, float scale = 1)
    {
        Transform = Matrix4.Place(new(position.X, 0, position.Y), Rotations.FromEuler(new(0, yaw, 0)), new(scale));
        return this;
    }

    /// <summary>A convex face whose corners run clockwise.</summary>
    public Solid Face(int color, params Vector3[] corners)
    {
        Add([.. corners.Select(Transform.Point)], new Vector4(color >> 16, color >> 8 & 255, color & 255, 255) / 255);
        return this;
    }

    /// <summary>A box without a bottom, standing on <paramref name="foot"/>.</summary>
    public Solid Block(int color, Vector3 foot, Vector3 size)
    {
        Vector3[] low = Rectangle(foot, size), high = Rectangle(foot + new Vector3(0, size.Y, 0), size);
        for (int i = 0; i < 4; i++)
            Face(color, low[i], low[(i + 1) % 4], high[(i + 1) % 4], high[i]);
        return Face(color, high);
    }

    /// <summary>A gabled roof whose ridge runs along x.</summary>
    public Solid Roof(int color, int gableColor, Vector3 foot, Vector3 size)
    {
        Vector3[] eaves = Rectangle(foot, size);
        Vector3 left = foot + new Vector3(-size.X / 2, size.Y, 0), right = foot + new Vector3(size.X / 2, size.Y, 0);
        return Face(color, eaves[3], eaves[0], left, right).Face(color, eaves[1], eaves[2], right, left)
            .Face(gableColor, eaves[0], eaves[1], left).Face(gableColor, eaves[2], eaves[3], right);
    }

    /// <summary>A surface of revolution through rings of (radius, height), from the bottom up; the last ring may have radius 0.</summary>
    public Solid Lathe(int color, Vector3 foot, int sides, params Vector2[] rings)
    {
        Vector3 Corner(int ring, int side) => foot + Around(rings[ring], (side + 0.3f) / sides);
        for (int ring = 0; ring + 1 < rings.Length; ring++)
        {
            for (int side = 0; side < sides; side++)
            {
                Vector3[] corners = [Corner(ring, side), Corner(ring, side + 1), Corner(ring + 1, side + 1), Corner(ring + 1, side)];
                Face(color, rings[ring + 1].X > 0 ? corners : corners[..3]);
            }
        }

        return this;
    }

    /// <summary>An irregular lathe that ends in a tip, coloured triangle by triangle from its centre.</summary>
    public Solid Lump(Func<Vector3, int> colorAt, Random random, float roughness, int sides, params Vector2[] rings)
    {
        Vector3 Corner(int ring, int side)
        {
            Vector2 jitter = new(1 + random.Between(-roughness, roughness), 1 + random.Between(-roughness, roughness) * 0.6f);
            return Around(rings[ring] * jitter, (side + ring * 0.5f) / sides);
        }

        Vector3[][] corners =
            [.. Enumerable.Range(0, rings.Length - 1).Select(ring => Enumerable.Range(0, sides).Select(side => Corner(ring, side)).ToArray())];
        for (int ring = 0; ring < corners.Length; ring++)
        {
            bool isLast = ring + 1 == corners.Length;
            for (int side = 0, next = 1; side < sides; side++, next = (next + 1) % sides)
            {
                Triangle(corners[ring][side], corners[ring][next], isLast ? new(0, rings[^1].Y, 0) : corners[ring + 1][side]);
                if (!isLast)
                    Triangle(corners[ring][next], corners[ring + 1][next], corners[ring + 1][side]);
            }
        }

        return this;

        void Triangle(Vector3 a, Vector3 b, Vector3 c) => Face(colorAt((a + b + c) / 3), a, b, c);
    }

    /// <summary>
    /// Adds the outline of the shadow as a face on the ground, marked by alpha 0 for the ornament shader.
    /// Instanced draws are in no shadow map, so ornaments bring their shadow along.
    /// </summary>
    public Solid WithShadow(int maxCorners = 7)
    {
        Vector3[] points = [.. Vertices.Select(static vertex => vertex.Position - sunlight * (vertex.Position.Y / sunlight.Y))];
        IEnumerable<Vector3> outline = Enumerable.Range(0, maxCorners)
            .Select(corner => points.MaxBy(point => Vector3.Dot(point, Around(Vector2.UnitX, (corner + 0.2f) / maxCorners))));
        Add([.. outline.Distinct().Select(static point => point with { Y = 0.03f })], Vector4.Zero);
        return this;
    }

    /// <summary>Clockwise, seen from above.</summary>
    private static Vector3 Around(Vector2 ring, float turns) => new(ring.X * MathF.Sin(turns * MathF.Tau), ring.Y, ring.X * MathF.Cos(turns * MathF.Tau));

    private static Vector3[] Rectangle(Vector3 center, Vector3 size)
    {
        float x = size.X / 2, z = size.Z / 2;
        return [center + new Vector3(-x, 0, -z), center + new Vector3(-x, 0, z), center + new Vector3(x, 0, z), center + new Vector3(x, 0, -z)];
    }

    private void Add(Vector3[] corners, Vector4 color)
    {
        Vector3 normal = Vector3.Normalize(Vector3.Cross(corners[1] - corners[0], corners[2] - corners[0]));
        for (int i = 2; i < corners.Length; i++)
            Triangles.AddRange([Vertices.Count, Vertices.Count + i - 1, Vertices.Count + i]);
        Vertices.AddRange(corners.Select(corner => (corner, normal, color)));
    }
}
