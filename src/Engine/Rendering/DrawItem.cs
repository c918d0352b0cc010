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
    public PlaceBuffer? Places;
}
