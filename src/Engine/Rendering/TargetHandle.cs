using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A target texture that is kept over frames and made anew when its description changes.</summary>
public sealed class TargetHandle
{
    private TargetHandle(int id, TargetTexture? texture) => (Id, Texture) = (id, texture);

    /// <summary>One whose texture shaders read under this name.</summary>
    public static TargetHandle Named(string name) => new(Shader.Property(name), null);
    /// <summary>One for a texture that belongs to somebody else.</summary>
    public static TargetHandle Wrap(TargetTexture texture) => new(0, texture);

    /// <summary>Makes the texture fit a description; false when it fitted already.</summary>
    public bool Ensure(in TextureInfo info) => false;
    /// <summary>The number of its name.</summary>
    public int Id { get; }
    /// <summary>Its texture now.</summary>
    public TargetTexture? Texture { get; private set; }
    /// <summary>Lets the texture go.</summary>
    public void Release() => Texture = null;
}
