namespace Engine.Maths;

/// <summary>A ray with an origin and a direction.</summary>
/// <param name="Origin">The starting point.</param>
/// <param name="Direction">The direction; not normalized automatically.</param>
public record struct Ray(Vector3 Origin, Vector3 Direction)
{
    /// <summary>The starting point.</summary>
    public Vector3 Origin = Origin;
    /// <summary>The direction; not normalized automatically.</summary>
    public Vector3 Direction = Direction;

    /// <summary>The point at a distance along the ray, measured in multiples of <see cref="Direction"/>.</summary>
    public readonly Vector3 At(float distance) => Origin + Direction * distance;

    /// <summary>Whether the ray hits the plane ahead of its origin. Pass <paramref name="distance"/> to <see cref="At"/> for the hit point.</summary>
    public readonly bool Hits(Plane plane, out float distance)
    {
        float towards = Vector3.Dot(Direction, plane.Normal);
        if (Numbers.Near(towards, 0))
        {
            distance = 0;
            return false;
        }

        distance = -(Vector3.Dot(Origin, plane.Normal) + plane.D) / towards;
        return distance > 0;
    }
}
