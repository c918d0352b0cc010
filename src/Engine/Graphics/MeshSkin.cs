namespace Engine.Graphics;

/// <summary>How a mesh is bound to bones.</summary>
/// <param name="Vertices">The bones and weights of each vertex.</param>
/// <param name="Inverses">For each bone, the inverse bind matrix: from mesh space to bone space.</param>
/// <param name="BoneBounds">For each bone that has a weight, the box in bone space around the vertices that it moves.</param>
internal sealed record MeshSkin(BoneWeights[] Vertices, Matrix4[] Inverses, (int Bone, Box Bounds)[] BoneBounds)
{
    /// <summary>The size of the bone array in the shaders.</summary>
    public const int MaxBones = 256;

    /// <summary>Throws <see cref="InvalidDataException"/> when a vertex names a bone that has no inverse bind matrix.</summary>
    public static MeshSkin Bind(Vector3[] positions, BoneWeights[] vertices, Matrix4[] inverses)
    {
        var bounds = new (Vector3 Min, Vector3 Max)?[inverses.Length];
        for (int i = 0; i < vertices.Length; i++)
        {
            var (a, b, c, d, weights) = vertices[i];
            Enclose(a, weights.X, positions[i]);
            Enclose(b, weights.Y, positions[i]);
            Enclose(c, weights.Z, positions[i]);
            Enclose(d, weights.W, positions[i]);
        }

        var used = new List<(int, Box)>();
        for (int bone = 0; bone < bounds.Length; bone++)
        {
            if (bounds[bone] is var (min, max))
                used.Add((bone, Box.Between(min, max)));
        }

        return new(vertices, inverses, [.. used]);

        void Enclose(int bone, float weight, Vector3 position)
        {
            if (!(weight > 0))
                return;
            if (bone >= inverses.Length)
                throw new InvalidDataException($"A vertex is bound to joint {bone}, but its skin has {inverses.Length} joints.");
            Vector3 point = inverses[bone].Point(position);
            var (min, max) = bounds[bone] ?? (point, point);
            bounds[bone] = (Vector3.Min(min, point), Vector3.Max(max, point));
        }
    }
}

/// <summary>The indices of the four bones that move a vertex, and their weights.</summary>
internal record struct BoneWeights(ushort A, ushort B, ushort C, ushort D, Vector4 Weights);
