using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Identifies a render target for commands: a texture, a handle, a temporary target's id, or the camera's own target.</summary>
public readonly record struct Target
{
    private const int NoneNumber = -1, CameraNumber = -2, CameraDepthNumber = -3;

    private readonly object? texture;

    private Target(object? texture, int number) => (this.texture, Number) = (texture, number);

    /// <summary>No target: leaves the attachment empty.</summary>
    public static Target None => new(null, NoneNumber);
    /// <summary>The current camera's colour target.</summary>
    public static Target Camera => new(null, CameraNumber);
    /// <summary>The current camera's depth target.</summary>
    public static Target CameraDepth => new(null, CameraDepthNumber);
    /// <summary>The temporary target that <see cref="CommandList.RentTarget"/> rented under this id.</summary>
    public static Target Named(int id) => new(null, id);

    /// <summary>Refers to a texture directly; null becomes <see cref="None"/>.</summary>
    public static implicit operator Target(TargetTexture? texture) => texture == null ? None : new(texture, 0);
    /// <summary>Refers to the texture that the handle holds when the command executes.</summary>
    public static implicit operator Target(TargetHandle? handle) => handle == null ? None : new(handle, 0);

    internal int Number { get; }
    internal bool IsUnset => Number == 0 && texture == null;
    internal bool IsCamera => Number == CameraNumber;
    internal bool IsCameraDepth => Number == CameraDepthNumber;
    internal TargetTexture? Texture => texture as TargetTexture ?? (texture as TargetHandle)?.Texture;
}

/// <summary>The buffers of a render target to clear.</summary>
[Flags]
public enum ClearParts
{
    None = 0,
    Color = 1,
    Depth = 2,
}
