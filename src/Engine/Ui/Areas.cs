namespace Engine.Ui;

/// <summary>Helpers for axis-aligned bounds stored in a Vector4 as left, bottom, right, top.</summary>
internal static class Areas
{
    public static readonly Vector4 Everything = new(float.NegativeInfinity, float.NegativeInfinity, float.PositiveInfinity, float.PositiveInfinity);
    public static readonly Vector4 Nothing = new(float.PositiveInfinity, float.PositiveInfinity, float.NegativeInfinity, float.NegativeInfinity);

    public static bool IsEmpty(Vector4 area) => !(area.X < area.Z && area.Y < area.W);

    public static bool Overlap(Vector4 a, Vector4 b) => a.X < b.Z && b.X < a.Z && a.Y < b.W && b.Y < a.W;

    public static bool Contains(Vector4 area, Vector2 p) => p.X >= area.X && p.X < area.Z && p.Y >= area.Y && p.Y < area.W;

    public static Vector4 Intersect(Vector4 a, Vector4 b) => new(Math.Max(a.X, b.X), Math.Max(a.Y, b.Y), Math.Min(a.Z, b.Z), Math.Min(a.W, b.W));

    public static Vector4 Enclose(Vector4 area, Vector2 p) => new(Math.Min(area.X, p.X), Math.Min(area.Y, p.Y), Math.Max(area.Z, p.X), Math.Max(area.W, p.Y));

    /// <summary>The axis-aligned bounds of an area after it is transformed by the matrix.</summary>
    public static Vector4 TransformBounds(in Matrix4 place, Vector4 area)
    {
        Vector4 around = Nothing;
        for (int i = 0; i < 4; i++)
        {
            Vector3 corner = place.Point(new(i % 2 == 0 ? area.X : area.Z, i / 2 == 0 ? area.Y : area.W, 0));
            around = Enclose(around, new(corner.X, corner.Y));
        }

        return around;
    }
}
