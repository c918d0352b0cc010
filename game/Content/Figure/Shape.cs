using System.Numerics;

namespace Content.Figure;

/// <summary>A colour as 0xRRGGBB. Cloth takes on the flag colour that the game sets.</summary>
internal readonly record struct Paint(int Rgb, bool IsCloth = false);

/// <summary>A horizontal cross-section: its height, half its width and depth, and the joint, or two in equal shares, that move it.</summary>
internal readonly record struct Ring(float Y, float Width, float Depth, Joint Joint = Joint.Pelvis, Joint? Second = null, float X = 0, float Z = 0);

internal readonly record struct Vertex(Vector3 Position, Vector3 Normal, Paint Paint, Joint Joint, Joint Second);

/// <summary>A flat-shaded mesh, modelled as tubes through horizontal rings.</summary>
internal sealed class Shape
{
    /// <summary>Three for each triangle, counter-clockwise.</summary>
    public List<Vertex> Vertices { get; } = [];

    /// <summary>Adds a closed tube with a flat side to the front. The rings go from the bottom up.</summary>
    public Shape Tube(Paint paint, int sides, params ReadOnlySpan<Ring> rings)
    {
        for (int side = 0; side < sides; side++)
        {
            for (int i = 0; i + 1 < rings.Length; i++)
            {
                Triangle(Corner(rings[i], side), Corner(rings[i], side + 1), Corner(rings[i + 1], side + 1));
                Triangle(Corner(rings[i], side), Corner(rings[i + 1], side + 1), Corner(rings[i + 1], side));
            }

            Triangle(Corner(rings[0], 0), Corner(rings[0], side + 1), Corner(rings[0], side));
            Triangle(Corner(rings[^1], 0), Corner(rings[^1], side), Corner(rings[^1], side + 1));
        }

        return this;

        Vertex Corner(Ring ring, int corner)
        {
            var (sin, cos) = MathF.SinCos((corner % sides + 0.5f) * MathF.Tau / sides);
            float reach = 1 / MathF.Cos(MathF.PI / sides);
            var position = new Vector3(ring.X + sin * ring.Width * reach, ring.Y, ring.Z + cos * ring.Depth * reach);
            return new(position, default, paint, ring.Joint, ring.Second ?? ring.Joint);
        }
    }

    /// <summary>Adds a box whose middle is the given ring.</summary>
    public Shape Block(Paint paint, float height, Ring middle) =>
        Tube(paint, 4, middle with { Y = middle.Y - height / 2 }, middle with { Y = middle.Y + height / 2 });

    /// <summary>Adds a shape that was modelled on the left side, and its mirror image on the right.</summary>
    public Shape BothSides(Shape left)
    {
        Vertices.AddRange(left.Vertices);
        Vertices.AddRange(Enumerable.Reverse(left.Vertices).Select(vertex =>
            new Vertex(Rig.Mirror(vertex.Position), Rig.Mirror(vertex.Normal), vertex.Paint, Rig.Opposite(vertex.Joint), Rig.Opposite(vertex.Second))));
        return this;
    }

    private void Triangle(Vertex a, Vertex b, Vertex c)
    {
        Vector3 cross = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
        if (cross.LengthSquared() < 1e-14f)
            return;
        Vector3 normal = Vector3.Normalize(cross);
        Vertices.AddRange(a with { Normal = normal }, b with { Normal = normal }, c with { Normal = normal });
    }
}
