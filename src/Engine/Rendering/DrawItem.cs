using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>One draw call in a <see cref="DrawList"/>, with its sort keys.</summary>
internal struct DrawItem()
{
    /// <summary>A clip rectangle that clips nothing.</summary>
    public static Vector4 Unclipped => DrawValues.Unclipped;

    public int Order;
    public int Queue = 3000;

    /// <summary>The distance from the camera along its view direction.</summary>
    public float Distance;

    /// <summary>The geometry, of which FirstIndex and IndexCount select a range.</summary>
    public required Geometry Geometry;
    public int FirstIndex;
    public int IndexCount;

    /// <summary>The object-to-world matrix.</summary>
    public Matrix4 Matrix = Matrix4.Identity;
    public required Material Material;

    /// <summary>Overrides the material's main texture.</summary>
    public Texture? MainTexture;

    /// <summary>The clip rectangle in object space: left, bottom, right, top.</summary>
    public Vector4 Clip = Unclipped;
    public PropertyBlock? Block;

    /// <summary>The matrices of an instanced draw; null for a single object.</summary>
    public InstanceBuffer? Instances;

    /// <summary>The bone matrices of a skinned mesh, used instead of the object's matrix.</summary>
    public ReadOnlyMemory<Matrix4> Bones;

    public readonly DrawValues Values => new() { Matrix = Matrix, Clip = Clip, MainTexture = MainTexture, Block = Block, Bones = Bones };

    /// <summary>Whether both items can be merged into one instanced draw call.</summary>
    public readonly bool CanBatchWith(in DrawItem other) =>
        Geometry == other.Geometry && Material == other.Material && FirstIndex == other.FirstIndex && IndexCount == other.IndexCount
        && ReferenceEquals(MainTexture, other.MainTexture) && Clip == other.Clip && Instances == null && other.Instances == null
        && Bones.IsEmpty && other.Bones.IsEmpty && !Geometry.IsLines
        && DrawContext.IsMirrored(Matrix) == DrawContext.IsMirrored(other.Matrix) && BlockMatches(other.Block);

    private readonly bool BlockMatches(PropertyBlock? other)
    {
        if (Block == other)
            return true;
        PropertyValues none = PropertyValues.None;
        return (Block?.Values ?? none).Matches(other?.Values ?? none, Material.Shader.PerInstance);
    }
}
