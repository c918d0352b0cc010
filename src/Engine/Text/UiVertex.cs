namespace Engine.Text;

/// <summary>A corner of what texts and canvases draw.</summary>
public struct UiVertex
{
    /// <summary>The place in the rectangle, from its pivot.</summary>
    public Vector3 Position;
    /// <summary>For shaders.</summary>
    public Vector3 Normal;
    /// <summary>For shaders.</summary>
    public Vector4 Tangent;
    /// <summary>The colour by which the texture is multiplied.</summary>
    public Color32 Color;
    /// <summary>The place in the texture.</summary>
    public Vector2 Uv0;
    /// <summary>For shaders.</summary>
    public Vector2 Uv1;
    /// <summary>For shaders.</summary>
    public Vector2 Uv2;
    /// <summary>For shaders.</summary>
    public Vector2 Uv3;
}
