using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Where commands draw: a texture, a name for one, or the camera's own.</summary>
public readonly record struct Target
{
    private readonly object? texture;
    private readonly int number;

    private Target(object? texture, int number) => (this.texture, this.number) = (texture, number);

    /// <summary>Nothing: the place stays empty.</summary>
    public static Target None => new(null, -1);
    /// <summary>The camera's picture.</summary>
    public static Target Camera => new(null, -2);
    /// <summary>The depth of the camera's picture.</summary>
    public static Target CameraDepth => new(null, -3);
    /// <summary>The texture that a command list rents under this number.</summary>
    public static Target Named(int id) => new(null, id);

    /// <summary>That texture.</summary>
    public static implicit operator Target(TargetTexture? texture) => texture == null ? default : new(texture, 0);
    /// <summary>The handle's texture at the time of drawing.</summary>
    public static implicit operator Target(TargetHandle? handle) => handle == null ? default : new(handle, 0);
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
