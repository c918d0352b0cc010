using Engine.Assets;

namespace Engine.Graphics;

/// <summary>The built-in quad, cube and sphere, each of size 1 and centred on the origin.</summary>
internal static class PrimitiveMeshes
{
    private const int Rings = 16, Sectors = 24;

    private static readonly Vector2[] corners = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)];

    public static void Register(ResourceFolder resources)
    {
        resources.Add("Quad", static () => Faces(0, -Vector3.UnitZ));
        resources.Add("Cube", static () => Faces(0.5f, -Vector3.UnitZ, Vector3.UnitZ, -Vector3.UnitX, Vector3.UnitX, -Vector3.UnitY, Vector3.UnitY));
        resources.Add("Sphere", Sphere);
    }

    /// <summary>Builds one unit square per normal, facing along it at the given distance from the origin.</summary>
    private static Mesh Faces(float distance, params ReadOnlySpan<Vector3> normals)
    {
        var positions = new List<Vector3>();
        var directions = new List<Vector3>();
        var uv = new List<Vector2>();
        var triangles = new List<int>();
        foreach (Vector3 normal in normals)
        {
            Vector3 up = normal.Y == 0 ? Vector3.UnitY : Vector3.UnitZ, right = Vector3.Cross(up, -normal);
            int first = positions.Count;
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            foreach (Vector2 corner in corners)
            {
                positions.Add(normal * distance + right * (corner.X - 0.5f) + up * (corner.Y - 0.5f));
                directions.Add(normal);
                uv.Add(corner);
            }
        }

        return new() { Positions = [.. positions], Normals = [.. directions], Uv = [.. uv], Triangles = [.. triangles] };
    }

    private static Mesh Sphere()
    {
        var normals = new List<Vector3>();
        var uv = new List<Vector2>();
        var triangles = new List<int>();
        for (int ring = 0; ring <= Rings; ring++)
        {
            var (flat, height) = MathF.SinCos(MathF.PI * ring / Rings);
            for (int sector = 0; sector <= Sectors; sector++)
            {
                var (z, x) = MathF.SinCos(2 * MathF.PI * sector / Sectors);
                normals.Add(new(x * flat, -height, z * flat));
                uv.Add(new((float)sector / Sectors, (float)ring / Rings));
                if (ring == Rings || sector == Sectors)
                    continue;
                int low = ring * (Sectors + 1) + sector, high = low + Sectors + 1;
                triangles.AddRange([low, high, high + 1, low, high + 1, low + 1]);
            }
        }

        return new() { Positions = [.. normals.Select(static normal => normal * 0.5f)], Normals = [.. normals], Uv = [.. uv], Triangles = [.. triangles] };
    }
}
