using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Where commands draw: a texture, a name for one, or the camera's own.</summary>
public readonly record struct Target
{
    private const int NoneNumber = -1, CameraNumber = -2, CameraDepthNumber = -3;

    private readonly object? texture;

    private Target(object? texture, int number) => (this.texture, Number) = (texture, number);

    /// <summary>Nothing: the place stays empty.</summary>
    public static Target None => new(null, NoneNumber);
    /// <summary>The camera's picture.</summary>
    public static Target Camera => new(null, CameraNumber);
    /// <summary>The depth of the camera's picture.</summary>
    public static Target CameraDepth => new(null, CameraDepthNumber);
    /// <summary>The texture that a command list rents under this number.</summary>
    public static Target Named(int id) => new(null, id);

    /// <summary>That texture.</summary>
    public static implicit operator Target(TargetTexture? texture) => texture == null ? None : new(texture, 0);
    /// <summary>The handle's texture at the time of drawing.</summary>
    public static implicit operator Target(TargetHandle? handle) => handle == null ? None : new(handle, 0);

    internal int Number { get; }
    internal bool IsUnset => Number == 0 && texture == null;
    internal bool IsCamera => Number == CameraNumber;
    internal bool IsCameraDepth => Number == CameraDepthNumber;
    internal TargetTexture? Texture => texture as TargetTexture ?? (texture as TargetHandle)?.Texture;
}

/// <summary>Parts of a target that are cleared.</summary>
[Flags]
public enum ClearParts
{
    /// <summary>Nothing.</summary>
    None = 0,
    /// <summary>The colours.</summary>
    Color = 1,
    /// <summary>The depth.</summary>
    Depth = 2,
}
