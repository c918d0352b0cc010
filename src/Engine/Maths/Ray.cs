namespace Engine.Maths;

/// <summary>A half-line from a point.</summary>
/// <param name="Origin">Where it begins.</param>
/// <param name="Direction">Where it goes.</param>
public record struct Ray(Vector3 Origin, Vector3 Direction)
{
    /// <summary>Where it begins.</summary>
    public Vector3 Origin = Origin;
    /// <summary>Where it goes.</summary>
    public Vector3 Direction = Direction;

    /// <summary>The point at a distance along the ray, counted in lengths of the direction.</summary>
    public readonly Vector3 At(float distance) => Origin + Direction * distance;

    /// <summary>Whether the ray meets a plane in front of its origin, and where.</summary>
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
