using Engine.Graphics;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>A mesh that bends with bones.</summary>
public sealed class DrawnSkin : Renderer
{
    private Transform?[] bones = [];
    private Matrix4[] places = [];

    /// <summary>What is drawn.</summary>
    public Mesh? Mesh { get; set; }
    /// <summary>The bone that the bounds follow.</summary>
    public Transform? RootBone { get; set; }
    /// <summary>The bones in the mesh's order; an empty entry counts as the root bone.</summary>
    public Transform?[] Bones { get => bones; set => bones = value ?? []; }

    internal override bool TryShape(in CameraView view, out DrawItem item)
    {
        item = default;
        if (Mesh is not { IsDoomed: false, Geometry: { } geometry } mesh)
            return false;
        item = new() { Geometry = geometry, Material = null!, IndexCount = mesh.Triangles.Length, Place = Transform.LocalToWorld };
        if (mesh.Skin is not { } skin)
            return true;
        if (places.Length != skin.Inverses.Length)
            places = new Matrix4[skin.Inverses.Length];
        for (int i = 0; i < places.Length; i++)
            places[i] = BoneAt(i).LocalToWorld * skin.Inverses[i];
        item.Bones = places;
        return true;
    }

    private protected override Box? LocalBounds => Mesh is { } mesh && mesh != null ? mesh.Bounds : null;

    /// <summary>Where the mesh would be if all of it hung on the root bone.</summary>
    private protected override Matrix4 BoundsPlace
    {
        get
        {
            int root = RootBone == null ? -1 : Array.IndexOf(bones, RootBone);
            return Mesh?.Skin is { } skin && (uint)root < (uint)skin.Inverses.Length ? RootBone!.LocalToWorld * skin.Inverses[root] : Top.LocalToWorld;
        }
    }

    private Transform Top => RootBone is { } root && root != null ? root : Transform;

    private Transform BoneAt(int i) => i < bones.Length && bones[i] is { } bone && bone != null ? bone : Top;
}
