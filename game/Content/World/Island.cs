using System.Numerics;

namespace Content.World;

/// <summary>The island's layout, in metres on the ground plane. The land is flat, because ornaments always stand at height 0.</summary>
internal sealed class Island
{
    // "world.template" puts the windmill and the camp at these positions; the hero circles the square at the origin.
    public static readonly Vector2 Windmill = new(25, -3), Camp = new(40, 24);
    public static readonly Vector2 Castle = new(4, 21), Lighthouse = new(-19, -31);

    public static readonly (Vector2 Center, float Radius)[] Villages =
        [(new(0, 0), 25), (new(-52, 18), 15), (new(78, -22), 20), (new(30, -72), 19), (new(-86, 66), 18), (new(98, 52), 17), (new(44, 116), 17)];

    private const float BlendDistance = 6;

    private static readonly Vector2[] riverCourse =
        [new(-12, 88), new(-14, 72), new(-24, 56), new(-18, 40), new(-29, 25), new(-26, 8), new(-33, -6), new(-42, -22)];

    private static readonly Vector2[][] roadCourses =
    [
        [new(0, 0), new(2, 8), new(3, 15)],
        [new(0, 0), new(-14, 6), new(-28, 11), new(-42, 13), new(-52, 18), new(-68, 30), new(-72, 50), new(-86, 66), new(-90, 82)],
        [new(0, 0), new(14, 3), new(30, 6), new(48, 3), new(62, -12), new(78, -22), new(96, -24)],
        [new(0, 0), new(3, -14), new(14, -30), new(14, -52), new(30, -72), new(52, -62), new(66, -42), new(78, -22)],
        [new(48, 3), new(64, 16), new(76, 38), new(98, 52), new(92, 80), new(68, 102), new(44, 116), new(26, 122)],
    ];

    private static readonly Vector2[][] ranges =
    [
        [new(-50, 62), new(-38, 80), new(-10, 90), new(6, 70), new(22, 60), new(46, 64)],
        [new(-48, 112), new(-22, 122), new(2, 108)],
        [new(116, 2), new(126, 22)],
    ];

    private readonly DistanceField river = new(reach: 16);

    public Island()
    {
        Vector2[] course = [.. Curve(riverCourse, spacing: 1)];
        for (int i = 0; i < course.Length; i++)
            river.Add(course[i], 1.2f + 2.2f * i / course.Length);
        foreach (Vector2[] road in roadCourses)
            AddRoad([.. Curve(road, spacing: 0.6f)]);
        foreach (var (center, radius) in Villages)
            Roads.Add(center, radius * radius / 85);

        var random = new Random(3);
        foreach (Vector2 point in ranges.SelectMany(static range => Curve(range, spacing: 11)))
            Mountains.Add((point + new Vector2(random.Between(-4, 4), random.Between(-4, 4)), random.Between(10, 17)));
    }

    public DistanceField Roads { get; } = new(reach: 4);

    public List<(Vector2 Center, float Radius)> Mountains { get; } = [];

    public List<(Vector2 Start, Vector2 End)> Bridges { get; } = [];

    /// <summary>Roughly the distance to the shore; negative in the water.</summary>
    public float Land(Vector2 point)
    {
        float coast = 138 - Vector2.Distance(point, new(12, 26)) + 22 * Noise.At(point / 55, seed: 1, octaves: 3);
        float bay = Vector2.Distance(point, new(Math.Min(point.X, -52), Math.Min(point.Y, -34))) - 28 + 4 * Noise.At(point / 14, seed: 2, octaves: 2);
        float sea = SmoothMin(coast, bay);
        return river[point] < 16 ? SmoothMin(sea, river[point] * 2) : sea;
    }

    /// <summary>Above 0 in the woods, below 0 on open ground.</summary>
    public static float Forest(Vector2 point)
    {
        float density = 0.22f + Noise.At(point / 30, seed: 4, octaves: 2) + 2 * Math.Max(0, 1 - Vector2.Distance(point, Camp) / 26);
        foreach (var (center, radius) in Villages)
            density -= 1.7f * Math.Max(0, 1 - Vector2.Distance(point, center) / (radius * 1.7f));
        return density;
    }

    private static float SmoothMin(float a, float b)
    {
        float overlap = Math.Max(0, 1 - Math.Abs(a - b) / BlendDistance);
        return Math.Min(a, b) - overlap * overlap * BlendDistance / 4;
    }

    /// <summary>Points on a Catmull-Rom spline through the control points.</summary>
    private static IEnumerable<Vector2> Curve(Vector2[] points, float spacing)
    {
        for (int i = 0; i + 1 < points.Length; i++)
        {
            Vector2 a = points[Math.Max(i - 1, 0)], b = points[i], c = points[i + 1], d = points[Math.Min(i + 2, points.Length - 1)];
            int steps = (int)MathF.Ceiling(Vector2.Distance(b, c) / spacing);
            for (int step = 0; step < steps; step++)
            {
                float t = (float)step / steps;
                yield return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
            }
        }

        yield return points[^1];
    }

    private void AddRoad(Vector2[] points)
    {
        foreach (Vector2 point in points)
            Roads.Add(point, 1.1f);
        if (Array.FindAll(points, point => river[point] < 1.5f) is [var start, .., var end])
            Bridges.Add((start, end));
    }
}
