namespace Engine.Physics;

/// <summary>A 2D shape in world space: an oriented box given by its half axes, or a circle given by its radius.</summary>
internal readonly record struct Body2D(Vector2 Center, Vector2 X, Vector2 Y, float Radius)
{
    public static Body2D Box(Vector2 center, Vector2 size, float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * (MathF.PI / 180));
        return new(center, new Vector2(cos, sin) * (size.X * 0.5f), new Vector2(-sin, cos) * (size.Y * 0.5f), 0);
    }

    public static Body2D Circle(Vector2 center, float radius) => new(center, default, default, radius);

    public static Body2D Of(Shape2D shape)
    {
        Matrix4 place = shape.Transform.LocalToWorld;
        Vector2 center = Flat(place.Point(new(shape.Offset, 0)));
        if (shape.Kind == ShapeKind.Box)
            return new(center, Flat(place.TransformVector(new(shape.Size.X * 0.5f, 0, 0))), Flat(place.TransformVector(new(0, shape.Size.Y * 0.5f, 0))), 0);
        Vector3 scale = Vector3.Abs(shape.Transform.WorldScale);
        return Circle(center, shape.Radius * Math.Max(scale.X, scale.Y));
    }

    /// <summary>Whether the shapes overlap; touching counts.</summary>
    public bool Overlaps(in Body2D other)
    {
        Vector2 apart = other.Center - Center;
        if (!IsBox && !other.IsBox)
            return apart.LengthSquared() <= (Radius + other.Radius) * (Radius + other.Radius);
        // Separating axis test: try each box's edge normals, then the axis from the nearest corner to the circle's centre.
        if (IsBox && (IsSeparatingAxis(Normal(X), apart, other) || IsSeparatingAxis(Normal(Y), apart, other)))
            return false;
        if (other.IsBox && (IsSeparatingAxis(Normal(other.X), apart, other) || IsSeparatingAxis(Normal(other.Y), apart, other)))
            return false;
        if (IsBox && other.IsBox)
            return true;
        Body2D box = IsBox ? this : other, circle = IsBox ? other : this;
        return !IsSeparatingAxis(circle.Center - box.NearestCorner(circle.Center), apart, other);
    }

    private bool IsBox => X != default || Y != default;

    private bool IsSeparatingAxis(Vector2 axis, Vector2 apart, in Body2D other) =>
        !(Math.Abs(Vector2.Dot(axis, apart)) <= (ProjectedRadius(axis) + other.ProjectedRadius(axis)) * 1.000001f);

    private float ProjectedRadius(Vector2 axis) => Math.Abs(Vector2.Dot(axis, X)) + Math.Abs(Vector2.Dot(axis, Y)) + Radius * axis.Length();

    private Vector2 NearestCorner(Vector2 point)
    {
        Vector2 nearest = Center + X + Y;
        foreach (Vector2 corner in (ReadOnlySpan<Vector2>)[Center + X - Y, Center - X + Y, Center - X - Y])
        {
            if (Vector2.DistanceSquared(corner, point) < Vector2.DistanceSquared(nearest, point))
                nearest = corner;
        }

        return nearest;
    }

    private static Vector2 Flat(Vector3 v) => new(v.X, v.Y);

    private static Vector2 Normal(Vector2 side) => new(-side.Y, side.X);
}
