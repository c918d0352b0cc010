using Engine.Application;
using Engine.Graphics;
using Engine.Scene;

namespace QUON.Resource;

/// <summary>Applies a mipmap bias to the textures of character parts, for close-ups, and takes it back afterwards.</summary>
public static class SimpleMipmapHelper
{
    private static readonly Queue<Texture> changedTextures = [];
    private static float bias;

    static SimpleMipmapHelper() => App.Ended += ClearMipmapSetting;

    public static bool IsFixActorMipmap { get; private set; }

    /// <summary>Turns the bias on for the parts generated from now on.</summary>
    public static void SetActorMipmapBias(float mipmapBias)
    {
        IsFixActorMipmap = true;
        bias = mipmapBias;
    }

    public static void FixActorMipmap(Material? material)
    {
        Texture? texture = material.OrNull()?.MainTexture;
        if (texture == null || Numbers.Near(texture.MipBias, bias))
            return;
        texture.MipBias = bias;
        changedTextures.Enqueue(texture);
    }

    /// <summary>Turns the bias off and resets every changed texture to 0.</summary>
    public static void ClearMipmapSetting()
    {
        IsFixActorMipmap = false;
        bias = 0;
        while (changedTextures.TryDequeue(out Texture? texture))
        {
            if (texture != null)
                texture.MipBias = 0;
        }
    }
}
