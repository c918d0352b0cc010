using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Keeps a render target across frames and replaces it when its description changes. All cameras of a pass share it.</summary>
public sealed class TargetHandle
{
    private readonly string name;
    private readonly bool isOwner;
    private TextureInfo info;

    private TargetHandle(string name, TargetTexture? texture)
    {
        this.name = name;
        isOwner = texture is null;
        Texture = texture;
    }

    /// <summary>Creates a handle that gets its texture from <see cref="Ensure"/>. Call <see cref="Release"/> when done with it.</summary>
    public static TargetHandle Named(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        return new(name, null);
    }

    /// <summary>Wraps an existing texture without taking ownership.</summary>
    public static TargetHandle Wrap(TargetTexture texture)
    {
        ArgumentNullException.ThrowIfNull(texture);
        return new(texture.Name, texture);
    }

    /// <summary>Rents a new texture, with undefined content, unless the current one matches or is wrapped. Returns true when it did.</summary>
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

    /// <summary>The shader property id of the handle's name.</summary>
    public int Id => Shader.Property(name);

    /// <summary>The current texture; null before <see cref="Ensure"/> and after <see cref="Release"/>.</summary>
    public TargetTexture? Texture { get; private set; }

    /// <summary>Returns an owned texture to the pool; a wrapped texture is only forgotten.</summary>
    public void Release()
    {
        if (isOwner)
            TargetTexture.GiveBack(Texture);
        Texture = null;
    }
}
