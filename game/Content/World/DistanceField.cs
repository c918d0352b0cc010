using System.Numerics;

namespace Content.World;

/// <summary>The signed distance, in metres, from each point of the map to the nearest of a set of discs. Exact up to a given reach.</summary>
internal sealed class DistanceField(float reach)
{
    public const int Resolution = 512;

    /// <summary>The side of the map, whose centre is the origin. "map.glsl" has the same value.</summary>
    public const float MapSize = 400;

    private const float CellSize = MapSize / Resolution;

    private readonly float[] distances = [.. Enumerable.Repeat(reach, Resolution * Resolution)];

    public float this[Vector2 point] => distances[CellOf(point.Y) * Resolution + CellOf(point.X)];

    public static Vector2 CenterOf(int column, int row) => new Vector2(column + 0.5f, row + 0.5f) * CellSize - new Vector2(MapSize / 2);

    public void Add(Vector2 center, float radius)
    {
        float extent = radius + reach;
        int left = CellOf(center.X - extent), right = CellOf(center.X + extent), top = CellOf(center.Y + extent);
        for (int row = CellOf(center.Y - extent); row <= top; row++)
        {
            for (int column = left; column <= right; column++)
            {
                ref float distance = ref distances[row * Resolution + column];
                distance = Math.Min(distance, Vector2.Distance(CenterOf(column, row), center) - radius);
            }
        }
    }

    private static int CellOf(float coordinate) => Math.Clamp((int)((coordinate + MapSize / 2) / CellSize), 0, Resolution - 1);
}
