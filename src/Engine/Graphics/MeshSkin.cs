namespace Engine.Graphics;

/// <summary>How a mesh hangs on bones.</summary>
/// <param name="Corners">For each corner the bones that hold it.</param>
/// <param name="Inverses">For each bone the way from the mesh into the bone, as both stood when they were bound.</param>
internal sealed record MeshSkin(BoneWeights[] Corners, Matrix4[] Inverses);

/// <summary>The four bones that hold a corner, by number, and how much each does.</summary>
internal record struct BoneWeights(ushort A, ushort B, ushort C, ushort D, Vector4 Weights);
