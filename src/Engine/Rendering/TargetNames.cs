using Engine.Application;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The temporary render targets that commands rent by id. A released one stays bound to its shader property with its last content.</summary>
internal sealed class TargetNames(RenderLists lists, GraphicsState graphics)
{
    private readonly Dictionary<int, Named> names = [];

    public void Rent(int id, in TextureInfo info)
    {
        if (!names.TryGetValue(id, out Named? named))
            names[id] = named = new();
        if (named.Texture == null || named.Info != info)
        {
            TargetTexture.GiveBack(named.Texture);
            named.Texture = info.Rent();
            named.Info = info;
        }

        named.IsHeld = true;
        graphics.Globals.Set(id, named.Texture);
    }

    public void GiveBack(int id)
    {
        if (names.TryGetValue(id, out Named? named))
            named.IsHeld = false;
    }

    public void GiveBackAll()
    {
        foreach (Named named in names.Values)
            named.IsHeld = false;
    }

    /// <summary>Returns the textures of all released names to the pool, so that an unloaded pipeline leaves no memory and no image behind.</summary>
    public void DropReleased()
    {
        foreach (var (id, named) in names)
        {
            if (named.IsHeld)
                continue;
            if (ReferenceEquals(graphics.Globals.GetTexture(id), named.Texture))
                graphics.Globals.Set(id, (Texture?)null);
            TargetTexture.GiveBack(named.Texture);
            names.Remove(id);
        }
    }

    /// <summary>Resolves a colour and a depth target. When the depth is unset, the colour target's own depth buffer is used.</summary>
    public (TargetTexture? Color, TargetTexture? Depth) Resolve(Target color, Target depth)
    {
        TargetTexture? colorTexture = Find(color);
        if (!depth.IsUnset)
            return (colorTexture, Find(depth)?.Depth);
        if (color.IsCamera && lists.Picture is { } picture)
            return (colorTexture, picture.Depth);
        return (colorTexture, colorTexture?.Depth);
    }

    /// <summary>Resolves a target to its texture; null when there is none. An id that isn't rented also logs an error.</summary>
    public TargetTexture? Find(Target target)
    {
        if (target.IsCamera)
            return lists.Picture?.Color ?? graphics.Surface;
        if (target.IsCameraDepth)
            return lists.Picture?.Depth ?? graphics.Surface.Depth;
        if (target.Texture is { } texture)
            return texture != null ? texture : null;
        if (target.Number <= 0)
            return null;
        if (names.TryGetValue(target.Number, out Named? named) && named.IsHeld)
            return named.Texture;
        Log.Error($"No texture is rented under the number {target.Number}.");
        return null;
    }

    private sealed class Named
    {
        public TextureInfo Info;
        public TargetTexture? Texture;
        public bool IsHeld;
    }
}
