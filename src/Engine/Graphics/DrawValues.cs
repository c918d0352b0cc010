namespace Engine.Graphics;

/// <summary>What changes from one draw call to the next.</summary>
internal struct DrawValues()
{
    /// <summary>No clipping.</summary>
    public static readonly Vector4 Unclipped = new(float.NegativeInfinity, float.NegativeInfinity, float.PositiveInfinity, float.PositiveInfinity);

    /// <summary>From the vertices to the world.</summary>
    public Matrix4 Place = Matrix4.Identity;

    /// <summary>Left, bottom, right and top, where the vertices are: nothing outside is drawn.</summary>
    public Vector4 Clip = Unclipped;

    /// <summary>Goes before the material's main texture.</summary>
    public Texture? MainTexture;
    public PropertyBlock? Block;
}
