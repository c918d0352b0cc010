using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>A skinned mesh. A mesh without bone weights is drawn rigidly at the object's own transform.</summary>
public sealed class DrawnSkin : Renderer
{
    private Transform?[] bones = [];
    private Matrix4[] matrices = [];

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

    private Transform Top => RootBone.OrNull() ?? Transform;

    private Transform BoneAt(int i) => i < bones.Length && bones[i].OrNull() is { } bone ? bone : Top;
}
