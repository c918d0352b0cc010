using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>A skinned mesh. A mesh without bone weights is drawn rigidly at the object's own transform.</summary>
public sealed class DrawnSkin : Renderer
{
    private Transform?[] bones = [];
    private Matrix4[] matrices = [];

    // For a pose that mirrors some bones only: those that differ from bone 0, and a copy of the mesh in which their triangles are reversed.
    private bool[] reversedBones = [];
    private Mesh? reversedMesh, reversedSource;
    private int reversedVersion;

    public Mesh? Mesh { get; set; }
    /// <summary>Stands in for bones that are missing from <see cref="Bones"/>.</summary>
    public Transform? RootBone { get; set; }
    /// <summary>The bones in the mesh's order; an empty entry counts as the root bone.</summary>
    public Transform?[] Bones { get => bones; set => bones = value ?? []; }

    internal override bool TryGetDrawItem(in CameraView view, out DrawItem item)
    {
        item = default;
        if (Mesh.OrNull() is not { Geometry: { } geometry } mesh)
            return false;
        item = new() { Geometry = geometry, Material = null!, IndexCount = mesh.Triangles.Length, Matrix = Transform.LocalToWorld };
        if (mesh.Skin is not { } skin)
            return true;
        if (matrices.Length != skin.Inverses.Length)
            matrices = new Matrix4[skin.Inverses.Length];
        for (int i = 0; i < matrices.Length; i++)
            matrices[i] = BoneAt(i).LocalToWorld * skin.Inverses[i];
        item.Bones = matrices;
        if (HasReversedBones(skin) && ReversedMesh(mesh).Geometry is { } reversed)
            item.Geometry = reversed;
        return true;
    }

    private protected override Box? LocalBounds => Mesh.OrNull()?.Bounds;

    /// <summary>A skinned vertex is a weighted mean of points inside its bones' boxes, so the box around those holds it in any pose.</summary>
    private protected override Box? WorldBounds
    {
        get
        {
            if (Mesh.OrNull() is not { Skin.BoneBounds: [_, ..] boneBounds })
                return base.WorldBounds;
            Vector3 min = new(float.PositiveInfinity), max = new(float.NegativeInfinity);
            foreach (var (bone, bounds) in boneBounds)
            {
                Box box = bounds.Transformed(BoneAt(bone).LocalToWorld);
                min = Vector3.MinNative(min, box.Min);
                max = Vector3.MaxNative(max, box.Max);
            }

            return Box.Between(min, max);
        }
    }

    /// <summary>All triangles of a draw call are culled by the winding order of bone 0.</summary>
    private bool HasReversedBones(MeshSkin skin)
    {
        bool isMirrored = DrawContext.IsMirrored(matrices[0]), hasAny = false;
        foreach (var (bone, _) in skin.BoneBounds)
            hasAny |= IsReversed(matrices[bone], isMirrored);
        if (!hasAny)
            return false;
        if (reversedBones.Length != matrices.Length)
            (reversedBones, reversedMesh) = (new bool[matrices.Length], null);
        foreach (var (bone, _) in skin.BoneBounds)
        {
            bool isReversed = IsReversed(matrices[bone], isMirrored);
            if (reversedBones[bone] != isReversed)
                (reversedBones[bone], reversedMesh) = (isReversed, null);
        }

        return true;
    }

    // Bones that are squashed flat would change sides, and with them the copy of the mesh, in every frame.
    private static bool IsReversed(in Matrix4 bone, bool isMirrored) => DrawContext.IsMirrored(bone) != isMirrored && !DrawContext.IsFlat(bone);

    private Mesh ReversedMesh(Mesh mesh)
    {
        if (reversedMesh == null || reversedSource != mesh || reversedVersion != mesh.Version)
            (reversedMesh, reversedSource, reversedVersion) = (mesh.WithReversed(reversedBones), mesh, mesh.Version);
        return reversedMesh;
    }

    private Transform Top => RootBone.OrNull() ?? Transform;

    private Transform BoneAt(int i) => i < bones.Length && bones[i].OrNull() is { } bone ? bone : Top;
}
