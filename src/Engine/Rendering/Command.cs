using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>One recorded command; its kind decides which fields are used.</summary>
internal struct Command
{
    public CommandKind Kind;
    public int Id;
    public int Integer;
    public Range Elements;
    public Target First, Second;
    public TextureInfo Info;
    public ClearParts Parts;
    public Vector4 Vector;
    public Matrix4 Matrix, Projection;
    public Mesh? Mesh;
    public Material? Material;
    public object? Reference;
}

internal enum CommandKind
{
    RentTarget,
    GiveBackTarget,
    SetTarget,
    ClearTarget,
    SetViewport,
    SetCamera,
    CopyDepth,
    Blit,
    DrawMesh,
    DrawFullScreen,
    SetFloat,
    SetInt,
    SetVector,
    SetTexture,
    SetVectors,
    SetMatrices,
    SetGlobalTarget,
    EnableKeyword,
    DisableKeyword,
    SetShadowCaster,
}
