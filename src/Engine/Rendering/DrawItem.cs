using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>One draw call of a sorted list: by order, then queue, then from far to near, then as added.</summary>
internal struct DrawItem()
{
    /// <summary>No clipping.</summary>
    public static Vector4 Unclipped => DrawValues.Unclipped;

    public int Order;
    public int Queue = 3000;

    /// <summary>From the camera along its view.</summary>
    public float Distance;

    /// <summary>The buffer, and the part of it that is drawn.</summary>
    public required Geometry Geometry;
    public int FirstIndex;
    public int IndexCount;

    /// <summary>From the vertices to the world.</summary>
    public Matrix4 Place = Matrix4.Identity;
    public required Material Material;

    /// <summary>Goes before the material's main texture.</summary>
    public Texture? MainTexture;

    /// <summary>Left, bottom, right and top, where the vertices are: nothing outside is drawn.</summary>
    public Vector4 Clip = Unclipped;
    public PropertyBlock? Block;

    /// <summary>Many places instead of one.</summary>
    public InstanceBuffer? Instances;

    /// <summary>Bones instead of a place.</summary>
    public ReadOnlyMemory<Matrix4> Bones;

    public readonly DrawValues Values => new() { Place = Place, Clip = Clip, MainTexture = MainTexture, Block = Block, Bones = Bones };

    /// <summary>Whether both differ only in what instances of one draw call may differ in.</summary>
    public readonly bool IsLike(in DrawItem other) =>
        Geometry == other.Geometry && Material == other.Material && FirstIndex == other.FirstIndex && IndexCount == other.IndexCount
        && ReferenceEquals(MainTexture, other.MainTexture) && Clip == other.Clip && Instances == null && other.Instances == null
        && Bones.IsEmpty && other.Bones.IsEmpty && !Geometry.IsLines
        && Painter.IsMirrored(Place) == Painter.IsMirrored(other.Place) && IsBlockLike(other.Block);

    private readonly bool IsBlockLike(PropertyBlock? other)
    {
        if (Block == other)
            return true;
        PropertyValues none = PropertyValues.None;
        return (Block?.Values ?? none).IsLike(other?.Values ?? none, Material.Shader.PerInstance);
    }
}
