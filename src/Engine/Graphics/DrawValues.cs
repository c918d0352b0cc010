namespace Engine.Graphics;

/// <summary>The shader inputs that change with each draw call.</summary>
internal struct DrawValues()
{
    /// <summary>A clip rectangle that clips nothing. Infinite limits would produce NaN on the GPU.</summary>
    public static readonly Vector4 Unclipped = new(-1e9f, -1e9f, 1e9f, 1e9f);

    /// <summary>The object-to-world matrix.</summary>
    public Matrix4 Matrix = Matrix4.Identity;

    /// <summary>The clip rectangle in object space: left, bottom, right, top.</summary>
    public Vector4 Clip = Unclipped;

    /// <summary>Overrides the material's main texture.</summary>
    public Texture? MainTexture;
    public PropertyBlock? Block;

    /// <summary>The renderer's own material while an override material draws it. It supplies the keywords and values that shape the mesh.</summary>
    public Material? Overridden;

    /// <summary>The mesh-to-world matrix of each bone; empty for a rigid mesh.</summary>
    public ReadOnlyMemory<Matrix4> Bones;
}
