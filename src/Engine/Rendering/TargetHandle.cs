using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A target texture that is kept over frames and made anew when its description changes.</summary>
public sealed class TargetHandle
{
    private readonly string name;
    private readonly bool isOwner;
    private TextureInfo info;

    private TargetHandle(string name, TargetTexture? texture) => (this.name, isOwner, Texture) = (name, texture is null, texture);

    /// <summary>One that makes its texture by <see cref="Ensure"/>.</summary>
    public static TargetHandle Named(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        return new(name, null);
    }

    /// <summary>One for a texture that belongs to somebody else.</summary>
    public static TargetHandle Wrap(TargetTexture texture)
    {
        ArgumentNullException.ThrowIfNull(texture);
        return new(texture.Name, texture);
    }

    /// <summary>Makes the texture fit a description; false when it already did, or is wrapped. A new texture comes from the pool with any content.</summary>
    public bool Ensure(in TextureInfo info)
    {
        if (!isOwner || (Texture != null && this.info == info))
            return false;
        Release();
        this.info = info;
        Texture = info.Rent();
        Texture.Name = name;
        return true;
    }

    /// <summary>The number of its name, for shaders.</summary>
    public int Id => Shader.Property(name);

    /// <summary>Its texture now.</summary>
    public TargetTexture? Texture { get; private set; }

    /// <summary>Returns its own texture to the pool; a wrapped texture is only forgotten.</summary>
    public void Release()
    {
        if (isOwner)
            TargetTexture.GiveBack(Texture);
        Texture = null;
    }
}
