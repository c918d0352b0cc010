namespace Engine.Graphics;

/// <summary>What changes from one draw call to the next.</summary>
internal struct DrawValues()
{
    /// <summary>No clipping. Infinite limits would not be numbers in the card's sums.</summary>
    public static readonly Vector4 Unclipped = new(-1e9f, -1e9f, 1e9f, 1e9f);

    /// <summary>From the vertices to the world.</summary>
    public Matrix4 Place = Matrix4.Identity;

    /// <summary>Left, bottom, right and top, where the vertices are: nothing outside is drawn.</summary>
    public Vector4 Clip = Unclipped;

    /// <summary>Goes before the material's main texture.</summary>
    public Texture? MainTexture;
    public PropertyBlock? Block;

    /// <summary>The renderer's own material while an override material draws it. It supplies the keywords and values that shape the mesh.</summary>
    public Material? Overridden;

    /// <summary>From the bones to the world, when the mesh hangs on some.</summary>
    public ReadOnlyMemory<Matrix4> Bones;
}
