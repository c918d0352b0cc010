namespace Engine.Text;

/// <summary>A vertex of a UI mesh.</summary>
public struct UiVertex
{
    /// <summary>The position relative to the rectangle's pivot.</summary>
    public Vector3 Position;
    /// <summary>The normal, for custom shaders.</summary>
    public Vector3 Normal;
    /// <summary>The tangent, for custom shaders.</summary>
    public Vector4 Tangent;
    /// <summary>The colour by which the texture is multiplied.</summary>
    public Color32 Color;
    /// <summary>The texture coordinates.</summary>
    public Vector2 Uv0;
    /// <summary>Extra UV channel for custom shaders.</summary>
    public Vector2 Uv1;
    /// <summary>Extra UV channel for custom shaders.</summary>
    public Vector2 Uv2;
    /// <summary>Extra UV channel for custom shaders. In texts, x is 1 on emojis that have colours of their own.</summary>
    public Vector2 Uv3;
}
